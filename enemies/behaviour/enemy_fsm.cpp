/*
 * Builds the state graphs of both layers and holds the conditions that lead from one state to the
 * next. The behaviour layer nests the attack cycle as a state machine of its own, so losing the
 * target can end the cycle from whichever step it has reached. Hits, entrances and finished
 * attacks arrive as triggers; the remaining steps wait for timers or for checks on the owner and
 * its target. The movement layer answers only to ChangeMoveType, which writes the wanted type and
 * then sets a trigger.
 */
#include "enemies/behaviour/enemy_fsm.h"

#include "app/data/action_group_config.h"
#include "combat/property.h"
#include "enemies/behaviour/enemy_attack.h"
#include "enemies/behaviour/enemy_borth.h"
#include "enemies/behaviour/enemy_move_states.h"
#include "enemies/behaviour/enemy_states.h"
#include "enemies/behaviour/plans.h"
#include "enemies/enemy.h"

namespace Tessar::FSM {

using State = EnemyBehaveType;
using Param = Enemy::EnemyFSMParam;
using platform::Make;

void Enemy::EnemyFSMHelper::ChangeMoveType(Tessar::Enemy& enemy, EnemyMoveType moveType, bool force) {
    auto* current = enemy.FSM->MakeIntParam(Param::MoveType, 0);
    // Backing off and a fixed route outrank ordinary requests, so a state that asks for NavMove
    // can't pull the enemy off its course.
    if (!force && (enemy.BackDirection() || !enemy.FixedMovePoints.empty())) return;
    // A state may ask for the same move again and again; without this check each request would set
    // the trigger and start the move anew.
    if (!force && current->Value == static_cast<int>(moveType)) return;
    // The value goes in before the trigger, because the trigger only says that there is a request
    // and the value says which.
    current->Value = static_cast<int>(moveType);
    enemy.FSM->SetTrigger(Param::MoveTypeTrigger, true);
}

// ---- behaviour

void EnemyBehaviourFSM::Build(FSMCtrl* ctrl, bool hasEntrance) {
    FSMBase::Init(ctrl);
    auto* any = RegisterState(Make<FSM::Any>());
    if (hasEntrance) AddState<Enemy::Borth>(State::Borth);
    auto* idle = AddState<Enemy::Idle>(State::IDLE);
    auto* search = AddState<Enemy::Search>(State::SEARCH);
    auto* attackCycle = AddState<UnitFSM<Tessar::Enemy>>(State::AttackSubSM);
    auto* hurt = AddState<Enemy::Hurt>(State::HURT);
    AddState<Enemy::Die>(State::DIE);
    // Idle has no transition of its own: the enemy stays there until a trigger on the Any state
    // takes it out.
    DefaultState(idle);

    attackCycle->Init(ctrl);
    auto* preDecision = attackCycle->AddState<Enemy::PreDecision>(State::PreDecision);
    auto* waitAttack = attackCycle->AddState<Enemy::WaitAttack>(State::WAITEATTACK);
    auto* postDecision = attackCycle->AddState<None>(State::PostDecision);
    auto* preAttack = attackCycle->AddState<Enemy::PreAttack>(State::PREATTACK);
    auto* attack = attackCycle->AddState<Enemy::Attack>(State::ATTACK);
    auto* postAttack = attackCycle->AddState<None>(State::PostAttack);
    attackCycle->DefaultState(preDecision);

    // A hit counts as taken only once it has led somewhere: an attack is finished first, unless the hit killed. So is the
    // way in, which leads through walls: whoever stopped there would never get out.
    ConditionPtr hit = ConditionAnd{ConditionTrigger(ctrl->MakeTrigger(Param::Damage)),
                                    ConditionFunc([this](const Transition& way) { return AnyTransition(way.To->Id); })};
    // One condition serves both destinations, since AnyTransition looks at where the transition
    // leads. For a dead enemy it allows only DIE, for a living one only HURT, so the two never
    // compete.
    any->MakeTransition(State::DIE)->Condition = hit;
    any->MakeTransition(State::HURT)->Condition = hit;
    ConditionPtr fight = ConditionTrigger(ctrl->MakeTrigger(Param::Search));
    if (hasEntrance) {
        // Without this, a Search trigger that comes late, say from an entrance that death has cut
        // short, would bring a dying enemy back into the fight.
        ConditionFunc notDying([this](const Transition&) { return !IsInState(State::DIE); });
        any->MakeTransition(State::SEARCH)->Condition = ConditionAnd{fight, notDying};
        any->MakeTransition(State::Borth)->Condition = ConditionTrigger(ctrl->MakeTrigger(Param::Borth));
    } else {
        any->MakeTransition(State::SEARCH)->Condition = fight;
    }

    auto when = [this](bool (EnemyBehaviourFSM::*predicate)() const) {
        return ConditionFunc([this, predicate](const Transition&) { return (this->*predicate)(); });
    };
    search->MakeTransition(State::AttackSubSM)->Condition = when(&EnemyBehaviourFSM::SearchTransition);
    attackCycle->MakeTransition(State::SEARCH)->Condition = when(&EnemyBehaviourFSM::AttackSubSMTransition);
    preDecision->MakeTransition(State::WAITEATTACK)->Condition = ConditionOK();
    waitAttack->MakeTransition(State::PostDecision)->Condition = when(&EnemyBehaviourFSM::WaitAttackTransition);
    postDecision->MakeTransition(State::PREATTACK)->Condition = ConditionOK();
    auto* warningTime = ctrl->MakeFloatParam(Param::PreAttackTime, Owner->GetEnemyPreAttackTime());
    preAttack->MakeTransition(State::ATTACK)->Condition = ConditionTimerParam(warningTime);
    attack->MakeTransition(State::PostAttack)->Condition = ConditionTrigger(ctrl->MakeTrigger(Param::AttackAnimFinish));
    // These 0.3 seconds are also the only time in which AttackSubSMTransition lets a living target
    // get away by distance.
    postAttack->MakeTransition(State::PreDecision)->Condition = ConditionTimer(0.3f);
    // Hurt leads to Search and not to the step it interrupted, so the target is looked for again
    // before another attack.
    hurt->MakeTransition(State::SEARCH)->Condition = ConditionTimer(0.3f);
    ctrl->MakeTrigger(Param::AttackAnim);
}

// Tells whether a hit may lead to the given state now. A living enemy hit during PREATTACK gets
// false for both destinations; once it is in PostAttack, the same hit can lead to HURT.
bool EnemyBehaviourFSM::AnyTransition(int to) const {
    if (!Owner->IsStepAlive()) return to == State::DIE;
    // An enemy that enters by Relax can be hurt during its entrance, unlike those with other
    // entrances.
    bool comesIn = IsInState(State::Borth) && Owner->EnemyBorthType != OpenCity::EnemyBorthType::Relax;
    return to == State::HURT && !comesIn && !IsInState(State::PREATTACK) && !IsInState(State::ATTACK);
}

bool EnemyBehaviourFSM::SearchTransition() const { return Owner->GetTarget() != nullptr; }

// True ends the attack cycle. A missing or dead target does so at any step, even in the middle of
// an attack; one that is merely out of view has to wait for PostAttack.
bool EnemyBehaviourFSM::AttackSubSMTransition() const {
    auto target = Owner->GetTarget();
    if (!target || !target->IsAlive()) return true;
    if (!Owner->CanAttack() || !IsInState(State::PostAttack)) return false;
    float distance = platform::Distance(Owner->transform()->position(), target->transform()->position());
    return distance > Owner->ViewRange();
}

bool EnemyBehaviourFSM::WaitAttackTransition() const {
    if (!Owner->CanAttack()) return false;
    auto& plan = Owner->ActionGroupPlan;
    // Such a plan attacks from wherever the enemy stands, so the distance doesn't matter.
    if (plan && plan->MoveInWaitAttack.ignoreAttackRange) return true;
    auto target = Owner->GetTarget();
    return platform::Distance(Owner->transform()->position(), target->transform()->position()) <=
           Owner->GetAttackRange();
}

// ---- movement

void EnemyMoveFSM::Init(FSMCtrl* ctrl) {
    FSMBase::Init(ctrl);
    auto* stand = AddState<Enemy::Stand>(State::Stand);
    auto* moves = AddState<Enemy::MoveSubSM>(State::MoveSubSM);
    DefaultState(stand);

    moves->Init(ctrl);
    auto* none = moves->AddState<None>(State::EnemyMoveNone);
    // This Any belongs to the nested machine, so one way of moving can follow another without a
    // stop in Stand.
    auto* any = moves->RegisterState(Make<FSM::Any>());
    moves->AddState<Enemy::NavMove>(State::NAVMOVE);
    moves->AddState<Enemy::FreeMove>(State::FREEMOVE);
    moves->AddState<Enemy::SpecifyMove>(State::SpecifyMove);
    moves->AddState<None>(State::BackMove);
    moves->DefaultState(none);

    auto* moveType = ctrl->MakeIntParam(Param::MoveType, 0);
    MoveLayer{stand, moves, any, moveType, ctrl->MakeTrigger(Param::MoveTypeTrigger)}.Link(
        {{EnemyMoveType::FreeMove, State::FREEMOVE},
         {EnemyMoveType::NavMove, State::NAVMOVE},
         {EnemyMoveType::SpecifyMove, State::SpecifyMove},
         {EnemyMoveType::BackMove, State::BackMove}});
}

void EnemyNoMoveFSM::Init(FSMCtrl* ctrl) {
    FSMBase::Init(ctrl);
    DefaultState(AddState<Enemy::Stand>(State::Stand));
    // ChangeMoveType makes the MoveType parameter itself but only sets this trigger, so it has to
    // exist here too. No transition listens to it, which is why the enemy stays in Stand.
    ctrl->MakeTrigger(Param::MoveTypeTrigger);
}

} // namespace Tessar::FSM
