/*
 * Runs an enemy's life outside its entrance and the attack itself, as states that a state machine
 * enters, updates and leaves. PreDecision stores a plan in the enemy's ActionGroupPlan; WaitAttack
 * then moves by that plan, and PreAttack shows its warning and makes its skills. The plan may be
 * null, so these states have a fallback for that. Movement is mainly asked for as a move type
 * through EnemyFSMHelper. WaitAttack, Hurt and Die give the enemy its move speed back on leaving,
 * so that a change made meanwhile doesn't outlast them.
 */
#include "enemies/behaviour/enemy_states.h"

#include "app/data/difficulty_helper.h"
#include "app/data/enemy_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/property.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/behaviour/enemy_skill.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/random_mananger.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "units/unit_physics.h"

namespace Tessar::FSM::Enemy {

namespace {

// Needs a target: the result of GetTarget is used without a check, so call this only where one is
// sure to exist.
float DistanceToTarget(const Tessar::Enemy& enemy) {
    return platform::Distance(enemy.transform()->position(), enemy.GetTarget()->transform()->position());
}

bool StandsFixed(const Tessar::Enemy& enemy) { return enemy.FixMoveType == 1; }

void FaceTarget(Tessar::Enemy& enemy) {
    if (auto target = enemy.GetTarget(); target && enemy.CanTurn())
        enemy.RotateToTarget(target->transform()->position(), -1);
}

} // namespace

// An enemy with a back direction or fixed move points already has a way to go and doesn't back off
// here; the distance isn't even measured then.
bool BackOff(Tessar::Enemy& enemy, float closest, bool& safeCheckState) {
    bool hasWay = enemy.BackDirection() || !enemy.FixedMovePoints.empty();
    if (!hasWay && DistanceToTarget(enemy) < closest) {
        // The exchange asks for the move type only in the first frame of backing off, while
        // BackAway runs in each one.
        if (!std::exchange(safeCheckState, true)) EnemyFSMHelper::ChangeMoveType(enemy, EnemyMoveType::SpecifyMove);
        enemy.BackAway();
        return true;
    }
    // The speed is restored once, in the first frame in which he no longer backs off. A caller
    // that is left before that must do it itself, as WaitAttack::OnExit does.
    if (std::exchange(safeCheckState, false)) enemy.RestoreMoveSpeed();
    return false;
}

void Idle::OnEnter() {
    EnemyState::OnEnter();
    Owner->Physics->TurnTo(TurnType::FollowMoving, 0);
}

// An old target is dropped first, so that OnUpdate looks for a new one. With fixed move points he
// walks by navigation, otherwise in the way his data names.
void Search::OnEnter() {
    EnemyState::OnEnter();
    Owner->ResetTarget();
    if (!Owner->FixedMovePoints.empty()) EnemyFSMHelper::ChangeMoveType(*Owner, EnemyMoveType::NavMove, true);
    else EnemyFSMHelper::ChangeMoveType(*Owner, Owner->GetEnemyData()->SearchMoveType);
}

void Search::OnUpdate() {
    EnemyState::OnUpdate();
    Owner->CheckTarget();
}

// ---- the attack cycle

void PreDecision::OnEnter() {
    EnemyState::OnEnter();
    ChoosePlan(*Owner);
}

// Collects the groups whose distance range, and hit point range if they check it, include the
// present values, both ends included. One of them is drawn by weight. When none fits, all groups
// are candidates, so an enemy that has groups gets a group chosen in any case.
void PreDecision::ChoosePlan(Tessar::Enemy& enemy) {
    auto& groups = enemy.ActionGroups();
    if (groups.empty()) {
        enemy.ActionGroupPlan = nullptr;
        return;
    }
    auto within = [](const RangeFloatArea& range, float value) { return range.min <= value && value <= range.max; };
    float distance = DistanceToTarget(enemy);
    // A share from the two whole numbers: 30 of 120 gives 0.25. Without the casts the division
    // would give 0 for anything below full.
    float hp = static_cast<float>(enemy.propertyMgr->UnitProperty.hp) / static_cast<float>(enemy.HpMax());
    std::vector<const ActionGroupWrapper*> fitting, all;
    for (auto& group : groups) {
        all.push_back(&group);
        if (within(group.DistanceRange, distance) && (!group.isHpCheck || within(group.HpRange, hp)))
            fitting.push_back(&group);
    }
    auto& candidates = fitting.empty() ? all : fitting;
    int index = 0;
    if (candidates.size() > 1)
        index = RandomMananger::Instance().RandomWeights(candidates, [](auto* group) { return group->weight; });
    enemy.ActionGroupPlan = candidates[std::max(index, 0)]->actionGroup; // the first one when none has a weight
}

// The state object is entered again for later attacks, so what the last wait left behind is
// cleared here.
void WaitAttack::OnEnter() {
    EnemyState::OnEnter();
    safeCheckState = false;
    stuckTime = 0;
    auto& plan = Owner->ActionGroupPlan;
    if (!plan) return;
    EnemyFSMHelper::ChangeMoveType(*Owner, StandsFixed(*Owner) ? EnemyMoveType::Stand
                                                               : plan->MoveInWaitAttack.moveTypeWhenInCD);
}

void WaitAttack::OnUpdate() {
    EnemyState::OnUpdate();
    auto& plan = Owner->ActionGroupPlan;
    if (!plan || plan->MoveInWaitAttack.canRotateToTarget) FaceTarget(*Owner);
    if (!StandsFixed(*Owner)) Move();
}

// The order of the checks is their priority: backing off comes before the cooldown, and the
// cooldown before closing in. Only an enemy that may attack but is out of reach can count as
// stuck.
void WaitAttack::Move() {
    // A copy, not a reference: it keeps the plan, and with it `moves`, alive even when the enemy's
    // own plan is replaced.
    auto plan = Owner->ActionGroupPlan;
    if (!plan) return Owner->MoveInDirection(platform::Vector3(0));
    auto& moves = plan->MoveInWaitAttack;
    // Also between two attacks: whoever may attack and is in reach does so at once.
    if (moves.safeCheck && BackOff(*Owner, Owner->propertyMgr->UnitProperty.safeRg, safeCheckState)) return;
    if (!Owner->CanAttack()) {
        Owner->MoveInDirection(platform::Vector3(0));
        return EnemyFSMHelper::ChangeMoveType(*Owner, moves.moveTypeWhenInCD);
    }
    bool far = DistanceToTarget(*Owner) > Owner->GetAttackRange();
    // Choosing anew leaves the move type as it is for this frame; the next one moves by the new
    // plan.
    if (far && IsStuck()) return PreDecision::ChoosePlan(*Owner);
    EnemyFSMHelper::ChangeMoveType(*Owner, far ? moves.moveTypeWhenOutRange : moves.defaultMoveType);
}

// No way leads on from here, as between props when the target has left. Another attack may not need one.
bool WaitAttack::IsStuck() {
    constexpr float Patience = 1, Step = 0.1f; // seconds, units
    platform::Vector3 at = Owner->transform()->position();
    stuckTime += platform::time::Delta();
    // Progress is measured from the last noted place, not from the last frame, so slow walkers
    // aren't taken for stuck. At 0.04 units a frame the distance grows to 0.04, 0.08 and 0.12, and
    // the third frame resets the time.
    if (platform::Distance(at, cameTo) >= Step) {
        cameTo = at;
        stuckTime = 0;
    }
    if (stuckTime < Patience) return false;
    stuckTime = 0; // the next plan gets as long
    return true;
}

void WaitAttack::OnExit() {
    if (std::exchange(safeCheckState, false)) Owner->RestoreMoveSpeed();
    EnemyState::OnExit();
}

// The warning is kept between attacks and only switched on and off, so it is destroyed here with
// the state.
PreAttack::~PreAttack() {
    if (preAttackObject) preAttackObject->Destroy();
}

void PreAttack::OnEnter() {
    EnemyState::OnEnter();
    Owner->EnterPreState();
    auto& plan = Owner->ActionGroupPlan;
    float time = plan ? plan->ParamInPreAttack.time : Owner->GetEnemyPreAttackTime();
    // The state machine gets the length of the warning as a parameter: 0.8 seconds from the plan
    // and 0.2 extra make 1.0. Without a plan the enemy's own time takes the plan's place.
    Owner->FSM->SetFloatParam(EnemyFSMParam::PreAttackTime, time + Owner->GetExtraWarningTime());
    if (!plan) return EnemyFSMHelper::ChangeMoveType(*Owner, EnemyMoveType::Stand);

    auto& warning = plan->ParamInPreAttack;
    EnemyFSMHelper::ChangeMoveType(*Owner, StandsFixed(*Owner) ? EnemyMoveType::Stand : warning.moveType);
    // Must come before TellSkills, which only finds skills that exist already. The pointer handed
    // over points at the action but shares ownership of the whole plan, so the action lives as
    // long as its skill needs it.
    for (auto& action : plan->types)
        if (action.type == ActionTypeEnum::Skill) Owner->SkillCtrl->GetOrAddSkill({plan, &action});
    TellSkills(&Skill::Enemy::EnemySkill::OnPreEnter);
    if (!preAttackObject && warning.effectPref) preAttackObject = warning.effectPref->Instantiate(Owner->transform());
    if (preAttackObject) preAttackObject->SetActive(true);
}

void PreAttack::OnUpdate() {
    EnemyState::OnUpdate();
    auto& plan = Owner->ActionGroupPlan;
    if (!plan) return;
    if (plan->ParamInPreAttack.canRotateToTarget) FaceTarget(*Owner);
    TellSkills(&Skill::Enemy::EnemySkill::OnPreStay);
}

void PreAttack::OnExit() {
    Owner->SetAttackSignFlag(false);
    TellSkills(&Skill::Enemy::EnemySkill::OnPreExit);
    if (preAttackObject) preAttackObject->SetActive(false);
    EnemyState::OnExit();
}

// Those that the plan uses.
void PreAttack::TellSkills(void (Skill::Enemy::EnemySkill::*moment)()) {
    auto plan = Owner->ActionGroupPlan;
    if (!plan) return;
    for (auto& action : plan->types)
        if (action.type == ActionTypeEnum::Skill)
            if (auto skill = Owner->SkillCtrl->GetSkill(action)) (skill.get()->*moment)();
}

// ---- hurt and death

void Hurt::OnEnter() {
    EnemyState::OnEnter();
    Owner->PlayAnimByName("Hurt", 0, 0);
    Owner->OnHurtStateEnter();
    // Read at each entry, so the configured time replaces the default of the field.
    hurtTime = GameContext::game->config.enemyHurtStateTime;
}

void Hurt::OnUpdate() {
    EnemyState::OnUpdate();
    // The push ends here, though the state may last longer.
    if (StateTimer >= hurtTime) Owner->RestoreMoveSpeed();
}

void Hurt::OnExit() {
    EnemyFSMHelper::ChangeMoveType(*Owner, EnemyMoveType::Stand, true);
    // Needed here too, as the state can be left before hurtTime is over.
    Owner->RestoreMoveSpeed();
    EnemyState::OnExit();
}

// The fields are reset before anything else, as the same state object may serve several lives.
// Triggers set before the death are dropped. Only a boss whose death is final goes on to change
// the music and take the others with him.
void Die::OnEnter() {
    EnemyState::OnEnter();
    dieTimer = 0;
    invokeDeathEnd = false;
    isBoss = false;
    auto enemy = Owner;
    enemy->OnDieStateEnter();
    EnemyFSMHelper::ChangeMoveType(*enemy, EnemyMoveType::Stand);
    enemy->FSM->ResetTriggers();
    constexpr int TwoStages = 7001; // its first death isn't the end
    if (!DifficultyHelper::IsBoss(enemy->id) || enemy->id == TwoStages) return;
    isBoss = true;
    Boss_Common::PlayMusicAfterFight();
    KillOthers();
}

// Kills by an ordinary, very large hit with the boss as its source, so the others die in their
// usual way. Bosses are left out, which spares both himself and a second boss in the room.
void Die::KillOthers() {
    for (auto& other : EnemyManager::Instance().GetAliveRoomEnemyList()) {
        if (!other || platform::RefCast<Boss_Common>(other)) continue;
        Battle::Damage damage;
        damage.AddOne(99999, Battle::DamageAttr::None).SetSource(Owner);
        other->TakeDamage(damage);
    }
}

void Die::OnUpdate() {
    EnemyState::OnUpdate();
    // Repeated each frame, so that enemies who join the room after his fall die as well.
    if (isBoss) KillOthers();
    dieTimer += platform::time::Delta();
    // The end is told once, two seconds after the death at the earliest, and only while the enemy
    // is active. The flag is set before the call, so it can't be told twice.
    if (invokeDeathEnd || dieTimer < 2 || !Owner->bIsActive) return;
    invokeDeathEnd = true;
    Owner->OnDeathEnd();
}

void Die::OnExit() {
    Owner->SetAniBool("BIsDead", false);
    Owner->RestoreMoveSpeed();
    EnemyState::OnExit();
}

} // namespace Tessar::FSM::Enemy
