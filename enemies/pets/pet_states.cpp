/*
 * Drives a pet with two groups of states: decision states choose targets, plans and endings, while
 * movement states carry the body about. A decision state steers the movement through
 * ChangeMoveType, and several of them end by setting a trigger on the pet's FSM. For an attack,
 * PreDecision stores a plan in ActionGroupPlan, WaitAttack brings the pet into position, Attack
 * plays the plan's timed actions and PostAttack asks for Search. The states talk to each other
 * through the pet itself: its target, its plan, HasEnemyInView and mvSpd.
 */
#include "enemies/pets/pet_states.h"

#include "app/camera_controller.h"
#include "app/data/pet_config.h"
#include "app/game_context.h"
#include "combat/bullets/store_force_laser_curve.h"
#include "combat/property.h"
#include "dungeon/position_util.h"
#include "enemies/behaviour/plans.h"
#include "enemies/pets/pet_fsm.h"
#include "enemies/pets/pet_kinds.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "foundation/ticks.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar::FSM::Pet {

using platform::Vector3;
using utils::Debugger;

namespace {

void ChangeMoveType(Tessar::Pet& pet, EnemyMoveType type) { PetFSMHelper::ChangeMoveType(*pet.FSM, type); }

// A negative speed drives the pet against `direction`, which is how Hurt pushes it back. The speed
// stays in the shared properties until somebody writes it again.
void MoveAt(Tessar::Pet& pet, float speed, Vector3 direction) {
    pet.propertyMgr->UnitProperty.mvSpd = speed;
    pet.MoveInDirection(direction);
}

// A target that has died counts as none here. GetTarget alone may still return it.
platform::Ref<Unit> LivingTarget(const Tessar::Pet& pet) {
    auto target = pet.GetTarget();
    return target && target->IsAlive() ? target : nullptr;
}

} // namespace

// ---- decisions

void Idle::OnEnter() {
    PetState::OnEnter();
    Owner->Physics->TurnTo(TurnType::FollowMoving, 0);
}

void Search::OnEnter() {
    PetState::OnEnter();
    Owner->HasEnemyInView = false;
    searchTime = 0;
}

// Looks at most once in 0.2 seconds, and only while CanSearch holds, but checks the distance to
// the hero in each frame.
void Search::OnUpdate() {
    PetState::OnUpdate();
    searchTime += platform::time::Delta();
    if (searchTime >= 0.2f) {
        searchTime = 0;
        if (Owner->CanSearch) Owner->CheckEnemyInView();
    }
    float distance = Owner->DistanceToHero();
    auto& config = *Owner->PetConfig;
    // With an enemy in view the pet may stray as far as followRange, without one only to followMin
    // + 1. With a followMin of 2 and a followRange of 8, a pet 5 away stays if it sees an enemy
    // and otherwise goes back.
    bool near = distance <= config.followRange && (Owner->HasEnemyInView || distance <= config.followMin + 1);
    if (!near) ChangeMoveType(*Owner, BackToPlayerMove);
}

void PreDecision::OnEnter() {
    PetState::OnEnter();
    Owner->SelectTarget();
    // The old plan is dropped before any early return, so without a living target or a fitting
    // group the pet is left with no plan rather than the last one.
    Owner->ActionGroupPlan = nullptr;
    auto target = LivingTarget(*Owner);
    if (!target) return;
    float distance = Owner->DistanceTo(*target);
    std::vector<const ActionGroupWrapper*> candidates;
    // Both ends of the range count. The candidates point into the config's own list, so that list
    // must not change before the draw below is done.
    for (auto& group : Owner->PetConfig->allActionGroups)
        if (group.DistanceRange.min <= distance && distance <= group.DistanceRange.max) candidates.push_back(&group);
    if (candidates.empty()) return;
    int index = RandomMananger::Instance().RandomWeights(candidates, [](auto* group) { return group->weight; });
    if (index >= 0) Owner->ActionGroupPlan = candidates[index]->actionGroup;
}

void WaitAttack::OnEnter() {
    PetState::OnEnter();
    if (auto& plan = Owner->ActionGroupPlan) ChangeMoveType(*Owner, plan->MoveInWaitAttack.moveTypeWhenInCD);
}

// While the pet can't attack it moves as the plan says for the cooldown. After that it wanders if
// the target is within AtkRange, and otherwise uses the plan's way of closing in.
void WaitAttack::OnUpdate() {
    PetState::OnUpdate();
    auto target = Owner->GetTarget();
    auto& plan = Owner->ActionGroupPlan;
    if (!target || !plan) return;
    auto& moves = plan->MoveInWaitAttack;
    if (!Owner->CanAttack()) return ChangeMoveType(*Owner, moves.moveTypeWhenInCD);
    bool near = Owner->DistanceTo(*target) <= Owner->AtkRange();
    ChangeMoveType(*Owner, near ? EnemyMoveType::FreeMove : moves.moveTypeWhenOutRange);
}

// Needs a plan: ActionGroupPlan is used unchecked here and in the update, so this state may only
// be entered after PreDecision has found one.
void Attack::OnEnter() {
    PetState::OnEnter();
    ChangeMoveType(*Owner, Owner->ActionGroupPlan->ParamInAttack.moveType);
    Owner->BeginActiveSkill();
}

void Attack::OnUpdate() {
    // Taken before the base call moves StateTimer on. The two times bound the stretch that this
    // frame covers, and PlayPlan needs both.
    float oldTime = StateTimer;
    PetState::OnUpdate();
    // An action that throws is logged and goes no further, so the end of the plan is still checked
    // below and the pet can't get stuck in its attack.
    try {
        PlayPlan(oldTime);
    } catch (const std::exception& e) {
        Debugger::LogException(e);
    }
    if (StateTimer >= Owner->ActionGroupPlan->totalTime) Owner->FSM->SetTrigger(PetFSMParam::AttackEnd, true);
}

// Undoes what entry and the plan have begun, also when the attack is cut short before totalTime.
void Attack::OnExit() {
    Owner->ExitAttak();
    Owner->EndActiveSkill();
    PetState::OnExit();
}

void Attack::PlayPlan(float oldTime) {
    auto plan = Owner->ActionGroupPlan;
    auto target = LivingTarget(*Owner);
    if (plan->ParamInAttack.canRotateToTarget && target) Owner->RotateToTarget(target->transform()->position(), -1);
    // An action begins in the one frame whose stretch contains its start time. With a start at
    // 0.5, a frame from 0.48 to 0.52 begins it, and the next, from 0.52 on, does not. When Begin
    // returns false, later entries due in this same frame are lost, since the next stretch starts
    // after them.
    for (auto& action : plan->types)
        if (oldTime < action.startTime && action.startTime <= StateTimer && !Begin(action)) return;
}

// False comes only from the lightning action on a pet that is no PetLightning. Kinds that a pet
// doesn't support still return true, so the rest of the plan goes on.
bool Attack::Begin(const SingleAction& action) {
    switch (action.type) {
    case ActionTypeEnum::Bullet: Shoot(action); break;
    case ActionTypeEnum::Skill: Debugger::LogError("目前无人机不支持使用技能"); break;
    case ActionTypeEnum::Animation: Owner->StartAttackAnim(); break;
    case ActionTypeEnum::ShakeScreen:
        // The shake lasts as long as the action: one from 1.0 to 1.3 shakes for 0.3 seconds.
        GameContext::cameraCtrl->ShakeCamera(action.stopTime - action.startTime, 0.1f);
        break;
    case ActionTypeEnum::RotateToTarget:
        if (auto target = LivingTarget(*Owner)) Owner->RotateToTarget(target->transform()->position(), 1);
        break;
    case ActionTypeEnum::SpLightningFx: {
        auto lightning = platform::RefCast<PetLightning>(Owner);
        if (!lightning) return false;
        lightning->StartCreateLighting();
        break;
    }
    case ActionTypeEnum::General:
    case ActionTypeEnum::Trap:
    case ActionTypeEnum::PlayEffect:
    case ActionTypeEnum::ChangeMaterial:
    case ActionTypeEnum::ChangeCameraFieldView:
    case ActionTypeEnum::GhostShadow: break; // enemies do that
    }
    return true;
}

void Attack::Shoot(const SingleAction& action) {
    Owner->StartAtkCount();
    auto curve = EmitterOf(*Owner->BulletCurveCtrl, action, true);
    // Curves of this laser type are refused with a logged error, before any aim is taken or bullet
    // made.
    if (platform::RefCast<StoreForceLaserCurve>(curve)) return Debugger::LogError("无人机暂未设置激光类弹道的扩展");
    TakeAim(*Owner, *curve);
    curve->CreateBullet();
}

// A mere passage: it asks for Search as soon as it is entered.
void PostAttack::OnEnter() {
    PetState::OnEnter();
    Owner->FSM->SetTrigger(PetFSMParam::Search, true);
}

// ---- hits

void Hurt::OnEnter() {
    PetState::OnEnter();
    // The speed is negated, not the direction, so the push goes backwards along the pet's own
    // facing.
    MoveAt(*Owner, -Owner->HurtShiftSpd, Owner->transform()->forward());
    Owner->EnterHurt();
}

void Hurt::OnUpdate() {
    PetState::OnUpdate();
    constexpr float hurtTime = 0.2f;
    // The push ends after 0.2 seconds even if the state lasts longer. From then on the pet stands
    // with its normal speed restored.
    if (StateTimer >= hurtTime) MoveAt(*Owner, Owner->PetConfig->moveSpeed, Vector3(0));
}

void Hurt::OnExit() {
    // Repeated here because the state may be left before the 0.2 seconds are over, which would
    // leave the negative speed in place.
    MoveAt(*Owner, Owner->PetConfig->moveSpeed, Vector3(0));
    PetState::OnExit();
}

void Recover::OnEnter() {
    PetState::OnEnter();
    recoverTimer = 0;
    Owner->EnterRecover();
    ChangeMoveType(*Owner, EnemyMoveType::Stand);
}

void Recover::OnUpdate() {
    PetState::OnUpdate();
    recoverTimer += platform::time::Delta();
    // One hit point is gained for each tick, and a long frame may bring several. The sum is
    // capped: 9 of 10 with 3 ticks gives 10.
    int ticks = TakeTicks(recoverTimer, Owner->PetConfig->hpRecoverInterval);
    auto& stats = Owner->propertyMgr->UnitProperty;
    if (stats.hp < stats.hpMax) stats.hp = std::min(stats.hp + ticks, stats.hpMax);
}

void Recover::OnExit() {
    Owner->ExitRecover();
    PetState::OnExit();
}

// ---- bombers and tanks

void Bomb::OnEnter() {
    PetState::OnEnter();
    Owner->HasEnemyInView = false;
    Owner->CheckEnemyInView();
    Owner->propertyMgr->UnitProperty.mvSpd *= 2;
    // Without an enemy the run lasts 0 seconds, so the first update already sets BombEnd. With one
    // it lasts 5 at most.
    bomberTimer = Owner->HasEnemyInView ? 5.0f : 0.0f;
    if (!Owner->HasEnemyInView) return;
    Owner->SelectTarget();
    ChangeMoveType(*Owner, EnemyMoveType::NavMove);
}

void Bomb::OnUpdate() {
    PetState::OnUpdate();
    Owner->CheckEnemyInView();
    auto target = Owner->GetTarget();
    if (Owner->HasEnemyInView && (!target || target->IsAlive())) {
        Owner->SelectTarget();
        // Asked for only when the pet isn't in NavMove yet, so that its path is not begun anew in
        // each frame.
        if (!Owner->FSM->IsInState(PetBehaveType::NavMove)) ChangeMoveType(*Owner, EnemyMoveType::NavMove);
        target = Owner->GetTarget();
    }
    constexpr float Near = 2.5f;
    if (StateTimer >= bomberTimer || (target && Owner->DistanceTo(*target) <= Near))
        Owner->FSM->SetTrigger(PetFSMParam::BombEnd, true);
}

void Bomb::OnExit() {
    // Written back from the config instead of halved, so the doubling on entry can't pile up over
    // several runs.
    Owner->propertyMgr->UnitProperty.mvSpd = Owner->PetConfig->moveSpeed;
    if (Owner->IsActive) platform::RefCast<PetBomber>(Owner)->FireBomb(); // else it was dismissed on its way
    PetState::OnExit();
}

void Tank::OnEnter() {
    PetState::OnEnter();
    platform::RefCast<PetTank>(Owner)->EnterTankState();
    Owner->BeginActiveSkill();
    Owner->SelectTarget();
    ChangeMoveType(*Owner, EnemyMoveType::NavMove);
}

void Tank::OnUpdate() {
    PetState::OnUpdate();
    // A living target is kept. Only a missing or dead one is replaced.
    if (!LivingTarget(*Owner)) Owner->SelectTarget();
    auto tank = platform::RefCast<PetTank>(Owner);
    tank->Ram();
    if (StateTimer >= tank->PetTankCfg->tankStateTime) Owner->FSM->SetTrigger(PetFSMParam::Search, true);
}

void Tank::OnExit() {
    ChangeMoveType(*Owner, EnemyMoveType::Stand);
    platform::RefCast<PetTank>(Owner)->ExitTankeState();
    Owner->EndActiveSkill();
    PetState::OnExit();
}

// ---- movement

void FreeMove::OnEnter() {
    PetState::OnEnter();
    ChooseStep();
}

void FreeMove::ChooseStep() {
    Vector3 at = Owner->transform()->position();
    moveTarget = InsideRoom(Owner->room, at + RandomStep(2, 3), 1);
    // Taken from the place that InsideRoom returned, not from the raw random step, so the pet
    // heads for a point within the room. The height is dropped to keep the move level.
    moveDir = moveTarget - at;
    moveDir.y = 0;
    // The facing is fixed while it wanders. OnExit sets it back to FollowMoving, which the other
    // moves rely on.
    Owner->Physics->TurnTo(TurnType::Fixed, 0);
    Owner->StartMoveAnim();
}

void FreeMove::OnUpdate() {
    PetState::OnUpdate();
    if (StepIsOver(*Owner, moveTarget, moveDir)) ChooseStep();
    else Owner->MoveInDirection(moveDir);
}

void FreeMove::OnExit() {
    Owner->MoveInDirection(Vector3(0));
    Owner->StopMoveAnim();
    Owner->Physics->TurnTo(TurnType::FollowMoving, 0);
    PetState::OnExit();
}

void NavMove::OnEnter() {
    PetState::OnEnter();
    Owner->Physics->SetAutoPathEnable(true);
    Owner->StartMoveAnim();
}

void NavMove::OnUpdate() {
    PetState::OnUpdate();
    auto target = Owner->GetTarget();
    // Within AtkRange no new way is asked for, but the state goes on, so the pet follows again
    // once the target moves off.
    if (!target || Owner->DistanceTo(*target) <= Owner->AtkRange()) return;
    Owner->Physics->AutoPath(target->transform()->position());
}

void NavMove::OnExit() {
    Owner->Physics->SetAutoPathEnable(false);
    Owner->StopMoveAnim();
    ChangeMoveType(*Owner, EnemyMoveType::Stand);
    PetState::OnExit();
}

// Nobody is in its way.
void BackToPlayer::OnEnter() {
    PetState::OnEnter();
    Owner->Physics->SetAutoPathEnable(true);
    Owner->StartMoveAnim();
    Owner->gameObject()->SetLayer(GameLayer::Ignore);
    // Drawn anew on each entry, so the stopping distance varies from one return to the next.
    followMinDis = Owner->PetConfig->followMin + platform::random::Value();
}

void BackToPlayer::OnUpdate() {
    PetState::OnUpdate();
    constexpr float LeftBehind = 10;
    Vector3 hero = GameContext::hero->transform()->position();
    if (Owner->DistanceToHero() >= LeftBehind) {
        Owner->transform()->SetPosition(utils::PositionUtil::GetRandomNearPos(hero));
        Owner->Physics->StopPath(); // the old way led from elsewhere
    }
    // Measured again after the jump above, so a pet that was left behind can arrive in the same
    // frame.
    bool arrived = Owner->DistanceToHero() <= followMinDis;
    Owner->Physics->SetAutoPathEnable(!arrived);
    if (arrived) ChangeMoveType(*Owner, EnemyMoveType::Stand);
    else Owner->Physics->AutoPath(hero);
}

void BackToPlayer::OnExit() {
    // Must undo the Ignore layer set on entry, or the pet would stay on it in its other states.
    Owner->gameObject()->SetLayer(GameLayer::Pet);
    Owner->Physics->SetAutoPathEnable(false);
    Owner->StopMoveAnim();
    PetState::OnExit();
}

} // namespace Tessar::FSM::Pet
