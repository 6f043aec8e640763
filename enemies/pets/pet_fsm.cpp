/*
 * Builds the state graphs that drive a pet: one layer that decides and one that moves.
 * PetDecisionFSM::Build lays down what the decision layers share, and each kind's Init calls it
 * first, then hangs its own states and transitions on the ones registered there. The layers talk
 * through triggers and parameters of the FSMCtrl they are given: ChangeMoveType writes the wanted
 * move type, and the movement layer reacts to its trigger. The conditions read the pet anew at
 * each check, so nothing about the pet is copied into the graph.
 */
#include "enemies/pets/pet_fsm.h"

#include <algorithm>

#include "app/data/action_group_config.h"
#include "app/data/pet_config.h"
#include "combat/property.h"
#include "enemies/behaviour/plans.h"
#include "enemies/pets/pet_kinds.h"
#include "enemies/pets/pet_states.h"

namespace Tessar::FSM {

using State = PetBehaveType;
using Param = Pet::PetFSMParam;
using platform::Make;

// A call with the present type does nothing, so states may ask repeatedly without restarting the
// movement. With `force` the trigger is set even if the value stays the same.
void PetFSMHelper::ChangeMoveType(FSMCtrl& fsmCtrl, EnemyMoveType moveType, bool force) {
    auto* current = fsmCtrl.MakeIntParam(Param::MoveType, 0);
    if (!force && current->Value == static_cast<int>(moveType)) return;
    current->Value = static_cast<int>(moveType);
    fsmCtrl.SetTrigger(Param::MoveTypeTrigger, true);
}

// ---- decisions

void PetDecisionFSM::Build(FSMCtrl* ctrl, int fallen, std::vector<int> steady) {
    // The later GetState calls in the Init methods rely on the states added here, so Build has to
    // come before them.
    FSMBase::Init(ctrl);
    auto* any = RegisterState(Make<FSM::Any>());
    auto* idle = AddState<Pet::Idle>(State::Idle);
    AddState<Pet::Search>(State::Search);
    auto* hurt = AddState<Pet::Hurt>(State::Hurt);
    auto* recover = AddState<Pet::Recover>(State::Recover);
    if (fallen == State::Bomb) AddState<Pet::Bomb>(State::Bomb);
    DefaultState(idle);

    // A hit stays to be answered until it has led somewhere.
    ConditionPtr hit = ConditionAnd{ConditionTrigger(ctrl->MakeTrigger(Param::Damage)),
                                    ConditionFunc([this, fallen, steady](const Transition& way) {
                                        // Both transitions share this condition, and the target's
                                        // id tells them apart. Without hit points only the way to
                                        // `fallen` opens; with some left only the way to Hurt
                                        // does, and not from a steady state. A shooter hit during
                                        // Attack thus goes on attacking at 1 hit point, but goes
                                        // to Recover at 0.
                                        if (!Owner->IsAlive()) return way.To->Id == fallen;
                                        return way.To->Id == State::Hurt &&
                                               std::ranges::none_of(steady, [this](int id) { return IsInState(id); });
                                    })};
    any->MakeTransition(fallen)->Condition = hit;
    any->MakeTransition(State::Hurt)->Condition = hit;
    // This way starts from any state, so setting the Search trigger is enough to call a pet off
    // whatever it does.
    any->MakeTransition(State::Search)->Condition = ConditionTrigger(ctrl->MakeTrigger(Param::Search));
    hurt->MakeTransition(State::Search)->Condition = ConditionTimer(0.3f);
    // Full hit points are the only way on from here that is built for Recover itself; the state
    // has no time limit.
    recover->MakeTransition(State::Search)->Condition = ConditionFunc([this](const Transition&) {
        auto& stats = Owner->propertyMgr->UnitProperty;
        return stats.hp >= stats.hpMax;
    });
}

// The distance is measured to the hero, not to the enemy: a pet that has strayed beyond
// followRange doesn't start a fight even with an enemy in view. Exactly at followRange it still
// does.
bool PetDecisionFSM::SeesEnemyNearHero() const {
    return Owner->HasEnemyInView && Owner->DistanceToHero() <= Owner->PetConfig->followRange;
}

void PetFSM::Init(FSMCtrl* ctrl) {
    Build(ctrl, State::Recover, {State::Recover, State::WaitAttack, State::Attack});
    auto* attackCycle = AddState<UnitFSM<Tessar::Pet>>(State::AttackSub);
    // The cycle gets the same ctrl, so that triggers set inside it also reach the transitions of
    // the outer layer.
    attackCycle->Init(ctrl);
    auto* preDecision = attackCycle->AddState<Pet::PreDecision>(State::PreDecision);
    auto* waitAttack = attackCycle->AddState<Pet::WaitAttack>(State::WaitAttack);
    auto* attack = attackCycle->AddState<Pet::Attack>(State::Attack);
    auto* postAttack = attackCycle->AddState<Pet::PostAttack>(State::PostAttack);
    attackCycle->RegisterState(Make<FSM::Exit>());
    attackCycle->DefaultState(preDecision);

    GetState(State::Search)->MakeTransition(State::AttackSub)->Condition =
        ConditionFunc([this](const Transition&) { return SeesEnemyNearHero(); });
    auto when = [this](bool (PetFSM::*predicate)() const) {
        return ConditionFunc([this, predicate](const Transition&) { return (this->*predicate)(); });
    };
    // PreDecision is passed without a condition; the waiting happens in WaitAttack, until CanFire
    // or GivesUp holds.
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
    // The plan has to be checked here, because the next line reads it. A plan that ignores the
    // attack range lets the pet fire from any distance.
    if (!target || !target->IsAlive() || !plan || !Owner->CanAttack()) return false;
    return plan->MoveInWaitAttack.ignoreAttackRange || Owner->DistanceTo(*target) <= Owner->AtkRange();
}

bool PetFSM::GivesUp() const {
    auto target = Owner->GetTarget();
    if (target && target->IsAlive() && Owner->ActionGroupPlan) return false;
    // A condition with a side effect: besides opening the exit of the cycle, it sets the Search
    // trigger, which takes the outer layer back to Search. Without it, only the inner cycle would
    // be told to end.
    Ctrl->SetTrigger(Param::Search, true);
    return true;
}

void PetFSMBomber::Init(FSMCtrl* ctrl) {
    Build(ctrl, State::Bomb, {State::Bomb, State::Recover});
    auto* bombEnd = ctrl->MakeTrigger(Param::BombEnd);
    // After the blast it lies in Recover like the others. Bomb exists as a state only because
    // Build was given it as `fallen`.
    GetState(State::Bomb)->MakeTransition(State::Recover)->Condition = ConditionTrigger(bombEnd);
}

void PetTankFSM::Init(FSMCtrl* ctrl) {
    Build(ctrl, State::Recover, {State::Recover, State::Tank});
    AddState<Pet::Tank>(State::Tank);
    GetState(State::Search)->MakeTransition(State::Tank)->Condition = ConditionFunc([this](const Transition&) {
        bool ready = platform::RefCast<PetTank>(Owner)->CanTransTank;
        // BackToPlayer belongs to the movement layer, so the controller is asked instead of this
        // layer. A pet on its way back to the hero doesn't transform.
        return ready && !Ctrl->IsInState(State::BackToPlayer) && SeesEnemyNearHero();
    });
}

// ---- movement

void PetMoveFSM::Init(FSMCtrl* ctrl) {
    FSMBase::Init(ctrl);
    auto* stand = AddState<None>(State::PetStand);
    auto* moves = AddState<UnitFSM<Tessar::Pet>>(State::PetMoveSub);
    DefaultState(stand);

    moves->Init(ctrl);
    auto* none = moves->AddState<None>(State::MoveNone);
    auto* any = moves->RegisterState(Make<FSM::Any>());
    moves->AddState<Pet::FreeMove>(State::FreeMove);
    moves->AddState<Pet::NavMove>(State::NavMove);
    moves->AddState<Pet::BackToPlayer>(State::BackToPlayer);
    moves->DefaultState(none);
    auto* moveType = ctrl->MakeIntParam(Param::MoveType, 0);
    // All three ways to move hang on one trigger, and the integer picks among them. A new
    // EnemyMoveType needs a state above and an entry in this list.
    MoveLayer{stand, moves, any, moveType, ctrl->MakeTrigger(Param::MoveTypeTrigger)}.Link(
        {{EnemyMoveType::FreeMove, State::FreeMove},
         {EnemyMoveType::NavMove, State::NavMove},
         {Pet::BackToPlayerMove, State::BackToPlayer}});
}

} // namespace Tessar::FSM
