#include "enemies/pets/pet_fsm.h"

#include <algorithm>

#include "app/data/action_group_config.h"
#include "combat/property.h"
#include "enemies/behaviour/plans.h"
#include "enemies/pets/pet_kinds.h"
#include "enemies/pets/pet_states.h"

namespace Tessar::FSM {

using State = PetBehaveType;
using Param = Pet::PetFSMParam;
using platform::Make;

void PetFSMHelper::ChangeMoveType(FSMCtrl& fsmCtrl, EnemyMoveType moveType, bool force) {
    auto* current = fsmCtrl.MakeIntParam(Param::MoveType, 0);
    if (!force && current->Value == static_cast<int>(moveType)) return;
    current->Value = static_cast<int>(moveType);
    fsmCtrl.SetTrigger(Param::MoveTypeTrigger, true);
}

// ---- decisions

void PetDecisionFSM::Build(FSMCtrl* ctrl, int fallen, std::vector<int> steady) {
    FSMBase::Init(ctrl);
    auto* any = RegisterState(Make<FSM::Any>());
    auto* idle = RegisterState(Make<Pet::Idle>(State::Idle, Owner));
    RegisterState(Make<Pet::Search>(State::Search, Owner));
    auto* hurt = RegisterState(Make<Pet::Hurt>(State::Hurt, Owner));
    auto* recover = RegisterState(Make<Pet::Recover>(State::Recover, Owner));
    if (fallen == State::Bomb) RegisterState(Make<Pet::Bomb>(State::Bomb, Owner));
    DefaultState(idle);

    // A hit stays to be answered until it has led somewhere.
    ConditionPtr hit = ConditionAnd{ConditionTrigger(ctrl->MakeTrigger(Param::Damage)),
                                    ConditionFunc([this, fallen, steady](const Transition& way) {
                                        if (!Owner->IsAlive()) return way.To->Id == fallen;
                                        return way.To->Id == State::Hurt &&
                                               std::ranges::none_of(steady, [this](int id) { return IsInState(id); });
                                    })};
    any->MakeTransition(fallen)->Condition = hit;
    any->MakeTransition(State::Hurt)->Condition = hit;
    any->MakeTransition(State::Search)->Condition = ConditionTrigger(ctrl->MakeTrigger(Param::Search));
    hurt->MakeTransition(State::Search)->Condition = ConditionTimer(0.3f);
    recover->MakeTransition(State::Search)->Condition = ConditionFunc([this](const Transition&) {
        auto& stats = Owner->propertyMgr->UnitProperty;
        return stats.hp >= stats.hpMax;
    });
}

bool PetDecisionFSM::SeesEnemyNearHero() const {
    return Owner->HasEnemyInView && Owner->DistanceToHero() <= Owner->PetConfig->followRange;
}

void PetFSM::Init(FSMCtrl* ctrl) {
    Build(ctrl, State::Recover, {State::Recover, State::WaitAttack, State::Attack});
    auto* attackCycle = RegisterState(Make<UnitFSM<Tessar::Pet>>(State::AttackSub, Owner));
    attackCycle->Init(ctrl);
    auto* preDecision = attackCycle->RegisterState(Make<Pet::PreDecision>(State::PreDecision, Owner));
    auto* waitAttack = attackCycle->RegisterState(Make<Pet::WaitAttack>(State::WaitAttack, Owner));
    auto* attack = attackCycle->RegisterState(Make<Pet::Attack>(State::Attack, Owner));
    auto* postAttack = attackCycle->RegisterState(Make<Pet::PostAttack>(State::PostAttack, Owner));
    attackCycle->RegisterState(Make<FSM::Exit>());
    attackCycle->DefaultState(preDecision);

    GetState(State::Search)->MakeTransition(State::AttackSub)->Condition =
        ConditionFunc([this](const Transition&) { return SeesEnemyNearHero(); });
    auto when = [this](bool (PetFSM::*predicate)() const) {
        return ConditionFunc([this, predicate](const Transition&) { return (this->*predicate)(); });
    };
    preDecision->MakeTransition(State::WaitAttack)->Condition = ConditionOK();
    waitAttack->MakeTransition(State::Attack)->Condition = when(&PetFSM::CanFire);
    ConditionPtr givesUp = when(&PetFSM::GivesUp);
    waitAttack->MakeTransition(StateBase::Exit)->Condition = givesUp;
    attack->MakeTransition(State::PostAttack)->Condition = ConditionTrigger(ctrl->MakeTrigger(Param::AttackEnd));
    attack->MakeTransition(StateBase::Exit)->Condition = givesUp;
    postAttack->MakeTransition(StateBase::Exit)->Condition = ConditionTimer(0.3f);
}

bool PetFSM::CanFire() const {
    auto target = Owner->GetTarget();
    auto& plan = Owner->ActionGroupPlan;
    if (!target || !target->IsAlive() || !plan || !Owner->CanAttack()) return false;
    return plan->MoveInWaitAttack.ignoreAttackRange || Owner->DistanceTo(*target) <= Owner->AtkRange();
}

bool PetFSM::GivesUp() const {
    auto target = Owner->GetTarget();
    if (target && target->IsAlive() && Owner->ActionGroupPlan) return false;
    Ctrl->SetTrigger(Param::Search, true);
    return true;
}

void PetFSMBomber::Init(FSMCtrl* ctrl) {
    Build(ctrl, State::Bomb, {State::Bomb, State::Recover});
    auto* bombEnd = ctrl->MakeTrigger(Param::BombEnd);
    GetState(State::Bomb)->MakeTransition(State::Recover)->Condition = ConditionTrigger(bombEnd);
}

void PetTankFSM::Init(FSMCtrl* ctrl) {
    Build(ctrl, State::Recover, {State::Recover, State::Tank});
    RegisterState(Make<Pet::Tank>(State::Tank, Owner));
    GetState(State::Search)->MakeTransition(State::Tank)->Condition = ConditionFunc([this](const Transition&) {
        bool ready = platform::RefCast<PetTank>(Owner)->CanTransTank;
        return ready && !Ctrl->IsInState(State::BackToPlayer) && SeesEnemyNearHero();
    });
}

// ---- movement

void PetMoveFSM::Init(FSMCtrl* ctrl) {
    FSMBase::Init(ctrl);
    auto* stand = RegisterState(Make<None>(State::PetStand));
    auto* moves = RegisterState(Make<UnitFSM<Tessar::Pet>>(State::PetMoveSub, Owner));
    DefaultState(stand);

    moves->Init(ctrl);
    auto* none = moves->RegisterState(Make<None>(State::MoveNone));
    auto* any = moves->RegisterState(Make<FSM::Any>());
    moves->RegisterState(Make<Pet::FreeMove>(State::FreeMove, Owner));
    moves->RegisterState(Make<Pet::NavMove>(State::NavMove, Owner));
    moves->RegisterState(Make<Pet::BackToPlayer>(State::BackToPlayer, Owner));
    moves->DefaultState(none);
    auto* moveType = ctrl->MakeIntParam(Param::MoveType, 0);
    MoveLayer{stand, moves, any, moveType, ctrl->MakeTrigger(Param::MoveTypeTrigger)}.Link(
        {{EnemyMoveType::FreeMove, State::FreeMove},
         {EnemyMoveType::NavMove, State::NavMove},
         {Pet::BackToPlayerMove, State::BackToPlayer}});
}

} // namespace Tessar::FSM
