/*
 * Runs an enemy's attack as a state driven by a timed plan. Each frame moves the timer on and
 * begins the actions whose moment fell within that frame. Some are over at once, while skills,
 * charging curves and lasers go on in the skill controller and in two lists, which OnExit winds
 * down even if the attack is cut short. When the timer reaches the plan's total time, a trigger
 * tells the state machine. Without a plan, entering calls TryToAttack and the updates play no
 * actions.
 */
#include "enemies/behaviour/enemy_attack.h"

#include <algorithm>
#include <cmath>

#include "app/camera_controller.h"
#include "app/data/enemy_config.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "combat/bullets/bullet_curve_ctrl.h"
#include "combat/bullets/store_force_curve.h"
#include "combat/bullets/store_force_laser_curve.h"
#include "combat/params.h"
#include "combat/property.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/behaviour/enemy_skill.h"
#include "enemies/behaviour/enemy_states.h"
#include "enemies/behaviour/plans.h"
#include "enemies/enemy.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "platform/render/material.h"
#include "units/ghost_image.h"
#include "units/model_render_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar::FSM::Enemy {

using platform::Ref;
using utils::Debugger;

namespace {

constexpr const char* LaserPart = "root/029-0-29/Object022/Object019_360"; // moves by itself when it fires
constexpr float LaserTurnSpeed = 30; // degrees a second: slow enough to walk out of the beam

// Laser code overwrites the speed in UnitProperty but not the one in EnemyProperty, so this is the
// value to go back to.
float BaseTurnSpeed(const Tessar::Enemy& enemy) {
    return static_cast<const Property::EnemyPropertyMgr&>(*enemy.propertyMgr).EnemyProperty.tnSpd;
}

// Turns at the laser's own speed, so a quarter circle takes 3 seconds. OnLaserEnds has to undo
// both settings.
void FollowWithLaser(Tessar::Enemy& enemy) {
    enemy.propertyMgr->UnitProperty.tnSpd = LaserTurnSpeed;
    enemy.Physics->TurnTo(TurnType::Fixed, 0);
}

} // namespace

void Attack::OnEnter() {
    UnitState::OnEnter();
    auto plan = Owner->ActionGroupPlan;
    if (plan) Owner->StartAttackCd();
    else Owner->TryToAttack();
    Owner->SetCanBeFreezed(!plan || plan->ParamInAttack.canBeFreezed);
    safeCheckState = false;
    // Also guards the next line: without a plan this is true, so the plan is never dereferenced
    // there.
    bool stands = !plan || Owner->FixMoveType == 1;
    EnemyFSMHelper::ChangeMoveType(*Owner, stands ? EnemyMoveType::Stand : plan->ParamInAttack.moveType);
}

void Attack::OnUpdate() {
    // Taken before the base class moves the timer on; the two values bound this frame for
    // PlayPlan.
    float oldTime = StateTimer;
    UnitState::OnUpdate();
    auto plan = Owner->ActionGroupPlan;
    if (!plan) return;
    // An action that throws costs the rest of this frame's plan, but the time check below still
    // runs, so the attack can end.
    try {
        PlayPlan(oldTime);
    } catch (const std::exception& e) {
        Debugger::LogException(e);
    }
    if (StateTimer >= plan->totalTime) Owner->FSM->SetTrigger(EnemyFSMParam::AttackAnimFinish, true);
}

void Attack::OnExit() {
    auto plan = Owner->ActionGroupPlan;
    Owner->SetCanBeFreezed(true);
    Owner->SkillCtrl->EndAll();
    for (auto& laser : std::exchange(storeForceLaserCurves, {})) {
        if (!laser) continue;
        // Cleared before the laser is stopped, so that stopping it can't call back into this
        // state. OnLaserEnds is then called by hand.
        laser->LaserWaitComplete = laser->LaserComplete = nullptr;
        laser->ExitStoreForce();
        laser->LaserFireEnd();
        OnLaserEnds(laser);
    }
    for (auto& curve : std::exchange(storeForceCurves, {}))
        if (curve) curve->ExitToStoreForce();
    // The speed is given back only if backing off had set the flag, and the flag is cleared in the
    // same step for the next attack.
    if (std::exchange(safeCheckState, false)) Owner->RestoreMoveSpeed();
    bool stands = !plan || Owner->FixMoveType == 1;
    EnemyFSMHelper::ChangeMoveType(*Owner, stands ? EnemyMoveType::Stand : plan->ParamInAttack.exitMoveType);
    Owner->FSM->SetTrigger(EnemyFSMParam::AttackAnim, false);
    Owner->ActionGroupPlan = nullptr;
    UnitState::OnExit();
}

// ---- the plan

void Attack::PlayPlan(float oldTime) {
    auto plan = Owner->ActionGroupPlan;
    auto faceTarget = [this](float t) {
        if (auto target = Owner->GetTarget(); target && Owner->CanTurn())
            Owner->RotateToTarget(target->transform()->position(), t);
    };
    if (plan->ParamInAttack.canRotateToTarget) faceTarget(-1);
    KeepDistance();

    // The start of the frame counts and its end doesn't, so neighbouring frames never share a
    // moment. An action at 0.50 is passed over in the frame 0.48 to 0.50 and begins in the one
    // from 0.50 to 0.52.
    auto comes = [&](float moment) { return oldTime <= moment && moment < StateTimer; };
    for (auto& action : plan->types) {
        bool begins = comes(action.startTime);
        if (action.type == ActionTypeEnum::RotateToTarget) {
            if (action.continuous ? action.startTime < StateTimer && StateTimer < action.stopTime : begins)
                faceTarget(1);
        } else if (action.type == ActionTypeEnum::GhostShadow) {
            // Start is tested before stop: if one long frame holds both, the ghost is shown and
            // then hidden, not left on.
            if (begins) ShowGhost(action, true);
            if (comes(action.stopTime)) ShowGhost(action, false);
        } else if (begins) {
            // Points at the action but shares ownership of the whole plan, so a skill that keeps
            // it can still read it after OnExit has dropped the plan.
            Begin({plan, &action});
        }
    }
    // Comes after the actions, so a skill begun in this frame also gets its first OnStay in it.
    UpdateSkills();
}

// Beyond the safe area the enemy walks, within it stands, and closer than its minimum it is left
// to BackOff. With an area of 3 to 6, a target at 8 makes it walk and one at 5 makes it stand.
void Attack::KeepDistance() {
    auto& params = Owner->ActionGroupPlan->ParamInAttack;
    if (!params.checkSafeArea || Owner->FixMoveType == 1) return;
    if (BackOff(*Owner, params.safeArea.min, safeCheckState)) return;
    float distance = platform::Distance(Owner->transform()->position(), Owner->GetTarget()->transform()->position());
    EnemyFSMHelper::ChangeMoveType(*Owner, distance > params.safeArea.max ? params.moveType : EnemyMoveType::Stand);
}

void Attack::UpdateSkills() {
    for (auto& skill : Owner->SkillCtrl->Snapshot()) {
        if (!skill->Running) continue;
        skill->OnStay();
        // Measured on the attack's timer and not from the skill's own start: one begun at 1 with a
        // stop time of 3 runs for 2 seconds.
        if (StateTimer >= skill->Config->stopTime) skill->Stop();
    }
}

void Attack::Begin(std::shared_ptr<const SingleAction> action) {
    switch (action->type) {
    case ActionTypeEnum::General: return Strike();
    case ActionTypeEnum::Bullet: return Shoot(*action);
    case ActionTypeEnum::Skill: return StartSkill(action);
    case ActionTypeEnum::Animation: return SetAnimatorParam(*action);
    case ActionTypeEnum::ShakeScreen:
        return GameContext::cameraCtrl->ShakeCamera(action->stopTime - action->startTime, 0.1f);
    case ActionTypeEnum::PlayEffect: return PlayEffect(*action);
    case ActionTypeEnum::ChangeMaterial:
        return Owner->RenderCtrl->ChangeMaterial(Enums::ModelRenderType::Custom, action->MaterialParam.material, 0);
    case ActionTypeEnum::ChangeCameraFieldView: {
        int angle = action->cameraFieldViewParam.fieldOfView;
        return GameContext::cameraCtrl->SetFile(angle > 0 ? angle : 30);
    }
    case ActionTypeEnum::RotateToTarget:
    case ActionTypeEnum::GhostShadow: return; // last for a while: OnUpdate does them
    case ActionTypeEnum::Trap:
    case ActionTypeEnum::SpLightningFx: return; // not for enemies
    }
}

// The plan holds the value as text, which is read according to the type. For a Bool only "true"
// and "True" count; "1" or "TRUE" gives false.
void Attack::SetAnimatorParam(const SingleAction& action) {
    auto& name = action.AnimParamName;
    auto& value = action.AnimParamValue;
    switch (action.AnimParamType) {
    case AnimatorParamType::Int: return Owner->SetAniInt(name, ParamInt({value}, 0, name));
    case AnimatorParamType::Float: return Owner->SetAniFloat(name, ParamFloat({value}, 0, name));
    case AnimatorParamType::Bool: return Owner->SetAniBool(name, value == "true" || value == "True");
    case AnimatorParamType::Trigger: return Owner->SetAniTrigger(name);
    }
}

// ---- its actions

void Attack::Strike() {
    auto target = Owner->GetTarget();
    if (!target || (target->Type == Unit::TYPE_HERO && target->gameObject()->tag() != GameTag::Player)) return;
    constexpr float HalfArc = 45; // degrees
    auto way = target->transform()->position() - Owner->transform()->position();
    auto ahead = Owner->transform()->forward();
    // Range and angle are measured now, at the moment of the blow, so a target that has moved away
    // is missed. The arc reaches 45 degrees to each side, and the small addition forgives
    // rounding: 45.005 still hits, 46 doesn't.
    if (platform::Length(way) > Owner->propertyMgr->UnitProperty.atkRg || platform::Angle(ahead, way) > HalfArc + 0.01f)
        return;
    // The push goes where the enemy faces, not along the line to the target.
    Hit(*Owner, *target, Owner->GetEnemyData()->bHurtShift ? std::optional(ahead) : std::nullopt);
}

void Attack::Shoot(const SingleAction& action) {
    auto curve = EmitterOf(*Owner->BulletCurveCtrl, action, false);
    auto laser = platform::RefCast<StoreForceLaserCurve>(curve);
    auto charge = platform::RefCast<StoreForceCurve>(curve);
    // A curve still in its list is left alone, and before TakeAim, so its aim isn't changed
    // halfway. A laser leaves the list when it completes and may fire again; a charge stays until
    // OnExit, so it starts once per attack.
    if (laser && std::ranges::find(storeForceLaserCurves, laser) != storeForceLaserCurves.end()) return;
    if (charge && std::ranges::find(storeForceCurves, charge) != storeForceCurves.end()) return;

    TakeAim(*Owner, *curve);
    if (laser) return StartLaser(laser);
    if (!charge) return curve->CreateBullet();
    storeForceCurves.push_back(charge);
    // Made once and kept with the state, since the curve is handed only a bare pointer to it.
    if (!curveOwner) curveOwner = platform::Make<EnemyEmptyStoreForceCurveOwner>();
    charge->SetOwner(curveOwner.get());
    charge->BeginToStoreForce();
}

void Attack::StartLaser(Ref<StoreForceLaserCurve> laser) {
    storeForceLaserCurves.push_back(laser);
    laser->StartStoreForce();
    Ref<Attack> self = this;
    laser->LaserWaitComplete = [self, laser] { self->OnLaserFires(laser); };
    laser->LaserComplete = [self, laser] {
        self->OnLaserEnds(laser);
        // A laser that ended by itself is taken off the list, so OnExit doesn't end it a second
        // time.
        std::erase(self->storeForceLaserCurves, laser);
    };
    if (laser->warningRotate) FollowWithLaser(*Owner);
}

void Attack::OnLaserFires(Ref<StoreForceLaserCurve> laser) {
    auto target = Owner->GetTarget();
    laser->target = target;
    if (target) laser->targetPos = target->transform()->position();
    if (auto part = Owner->transform()->Find(LaserPart))
        if (auto animator = part->gameObject()->GetComponent<platform::Animator>()) animator->SetTrigger("Attack");
    // Either the enemy goes on turning slowly with the beam, or it gets its normal speed back and
    // is held at the angle it has now.
    if (laser->fireRotate) return FollowWithLaser(*Owner);
    Owner->propertyMgr->UnitProperty.tnSpd = BaseTurnSpeed(*Owner);
    Owner->Physics->TurnTo(TurnType::Immediately, Owner->FaceAngle());
}

void Attack::OnLaserEnds(Ref<StoreForceLaserCurve>) {
    Owner->Physics->TurnTo(TurnType::FollowMoving, 0);
    Owner->propertyMgr->UnitProperty.tnSpd = BaseTurnSpeed(*Owner);
}

void Attack::StartSkill(std::shared_ptr<const SingleAction> action) {
    // An affix skill is triggered through the owner and never enters SkillCtrl here, so stopTime
    // isn't applied to it.
    if (action->skillId == Skill::Enemy::EnemySkillType::Affix) {
        Ref<Unit> self = Owner;
        return Owner->TriggerSkill(action->affixSkillId, {.unit = self});
    }
    auto skill = Owner->SkillCtrl->GetOrAddSkill(action);
    if (!skill) return;
    // UpdateSkills passes over skills without this flag.
    skill->Running = true;
    skill->OnEnter();
}

// The effect lasts from start to stop, so 1.0 to 2.5 gives 1.5 seconds. Unless it plays on the
// owner it needs a target, and without one it is quietly left out.
void Attack::PlayEffect(const SingleAction& action) {
    auto& param = action.PlayEffectParam;
    if (action.stopTime <= action.startTime) return Debugger::LogError("播放特效的开始时间和结束时间配置异常");
    Ref<Unit> host = Owner;
    if (!param.atOwner) host = Owner->GetTarget();
    if (!host) return;
    auto point = PointOf(*host, param.playPoint);
    if (!point) return Debugger::LogError("播放特效的播放点异常{0}", param.playPoint);
    EffectManager::Instance().SpwanEffect(param.effectId, action.stopTime - action.startTime, point->position(),
                                          param.isFollow ? point : nullptr);
}

void Attack::ShowGhost(const SingleAction& action, bool show) {
    if (action.stopTime <= action.startTime) return Debugger::LogError("播放残影的开始时间和结束时间配置异常");
    auto ghost = Owner->UnitModel->GetComponent<GhostImage>();
    if (!show) {
        if (ghost) ghost->SetEnabled(false);
        return;
    }
    // Added at the first showing and afterwards only switched on and off, so later ghosts reuse
    // it.
    if (!ghost) ghost = Owner->UnitModel->AddComponent<GhostImage>();
    ghost->material = action.MaterialParam.material;
    ghost->SetEnabled(true);
}

} // namespace Tessar::FSM::Enemy
