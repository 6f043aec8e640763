/*
 * Builds the parts of a unit and drives them. Init creates the components and the state machine;
 * after that DoUpdate runs the logic, and DoFixedUpdate the movement, the walking animation and
 * the stored position. Stats are read as the base from propertyMgr plus what buffMgr adds, so both
 * must exist by then, and propertyMgr is not created here. Animator values pass through
 * animParams, from which they can be replayed.
 */
#include "units/unit.h"

#include <algorithm>
#include <cmath>

#include "combat/effects/affix.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "combat/shield_ctrl.h"
#include "combat/skills/affix_skill_ctrl.h"
#include "combat/skills/skill.h"
#include "foundation/debugger.h"
#include "foundation/event_dispatcher.h"
#include "foundation/fsm.h"
#include "foundation/guid.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "units/anim_params.h"
#include "units/model_render_ctrl.h"
#include "units/ragdoll_ctrl.h"
#include "units/unit_anim_events.h"
#include "units/unit_physics.h"
#include "units/unit_skill_manager.h"

namespace Tessar {

using Buff::BuffType;

// Defaulted here and not in the header, as the owning pointers need the complete types they
// delete, which the header only declares.
Unit::Unit() = default;
Unit::~Unit() = default;

// ---- set-up

void Unit::Init(uint32_t type) {
    // Must come first: UnitPhysics::Init chooses step height and capsule size by it.
    Type = type;
    InitComponents();
    InitFSM();
}

void Unit::InitFSM() { FSM = std::make_unique<Tessar::FSM::FSMCtrl>(); }

void Unit::InitComponents() {
    guid = GUID::GetCurrentUid();
    // A model set before Init is kept.
    if (!UnitModel) UnitModel = gameObject();
    animParams = std::make_unique<AnimParams>();
    AffixMgr = std::make_unique<Battle::Affix::AffixManager>();
    buffMgr = std::make_unique<Buff::BuffMgr>();

    Physics = GetOrAddComponent<UnitPhysics>();
    Physics->Init(this);
    Physics->TurnTo(TurnType::FollowMoving, 0);

    Ragdoll = std::make_unique<RagdollCtrl>(this);
    // Searches for limbs once, so a model attached later has none listed until this runs again.
    Ragdoll->Init();
    eventDispatcher = std::make_unique<Event::EventDispatcher>();
    RenderCtrl = std::make_unique<ModelRenderCtrl>(this);
    RenderCtrl->Init();
    AffixSkillCtrl = std::make_unique<Tessar::AffixSkillCtrl>(this);
    AffixSkillCtrl->Init();
    SetCanBeFreezed(true);
}

void Unit::SetAnimator() {
    // An animator on a child of the model doesn't match here and is looked up again, which finds
    // it once more and changes nothing.
    if (Animator && Animator->gameObject() == UnitModel) return;
    auto previous = Animator;
    Animator = UnitModel->GetComponent<platform::Animator>();
    if (!Animator) Animator = UnitModel->GetComponentInChildren<platform::Animator>();
    // Animator is null from here on; the methods below check for that and do without.
    if (!Animator) return utils::Debugger::LogError("null animator");
    // Only the controller moves to the new animator. Parameter values need RestoreAnimParams.
    if (previous && previous != Animator) Animator->SetController(previous->controller);
    Animator->gameObject()->GetOrAddComponent<UnitAnimEvents>()->SetOwner(this);
}

platform::Ref<Unit> UnitOf(platform::Ref<platform::SceneObject> object) {
    auto body = object ? object->GetComponent<UnitPhysics>() : nullptr; // every unit has one
    return body ? body->Owner() : nullptr;
}

// ---- each frame

void Unit::DoUpdate() {
    if (RenderCtrl) RenderCtrl->DoUpdate();
    if (unitSkillMngr) unitSkillMngr->DoUpdate();
    // Ahead of the state machine, so that its states see this frame's buffs.
    if (buffMgr) buffMgr->OnUpdate(platform::time::Delta());
    if (FSM) FSM->OnUpdate();
    AffixMgr->DoUpdate();
    if (ShieldCtrl) ShieldCtrl->DoUpdate();
}

void Unit::DoFixedUpdate() {
    if (!gameObject() || !gameObject()->activeSelf() || !Physics) return;
    Physics->DoUpdate();
    CheckMoveAnim();
    // Read after the mover has run, so until the next step others see where this one ended.
    Position = transform()->position();
}

void Unit::CheckMoveAnim() {
    if (!Animator) return;
    // Walking backwards may give a negative speed, which counts as moving, too.
    float speed = std::abs(GetAniFloat("Speed"));
    bool moving = Physics->Moving();
    // Writes only on disagreement: standing with 0.05 is left alone, standing with 0.4 is set to
    // 0. During a transition it waits for a later step.
    if ((moving ? speed < 0.1f : speed > 0.1f) && !Animator->InTransition(0))
        SetAniFloat("Speed", moving ? 1.0f : 0.0f);
}

// ---- state

bool Unit::IsAlive() const { return propertyMgr->UnitProperty.hp > 0; }

float Unit::FaceAngle() const { return transform()->eulerAngles().y; }

// Changes the vertical axis only and keeps any tilt about the other two.
void Unit::SetFaceAngle(float degrees) {
    auto angles = transform()->eulerAngles();
    angles.y = degrees;
    transform()->SetEulerAngles(angles);
}

bool Unit::SuperShield() const { return buffMgr->HasBuffType(BuffType::ST_SuperShield); }

platform::Ref<Unit> Unit::GetTarget() const {
    // The reference is dropped here, inside a const getter, which is why _target is mutable.
    if (_target && !_target->gameObject()) _target = nullptr;
    return _target;
}

// For these three maxima buffs count as points, not percent: 100 with a buff of 20 gives 120.
int Unit::HpMax() const { return propertyMgr->UnitProperty.hpMax + buffMgr->GetIntValueByType(BuffType::ST_HpMax); }
int Unit::EpMax() const { return propertyMgr->UnitProperty.epMax + buffMgr->GetIntValueByType(BuffType::ST_EpMax); }
int Unit::EsMax() const { return propertyMgr->UnitProperty.esMax + buffMgr->GetIntValueByType(BuffType::ST_EsMax); }

int Unit::EpCost() const {
    // A cost of 3 with a buff of -5 gives 0, so an attack never yields energy.
    return std::max(0, propertyMgr->UnitProperty.energyCost + buffMgr->GetIntValueByType(BuffType::ST_EpCost));
}

float Unit::MvSpd() const {
    int faster = buffMgr->GetIntValueByType(BuffType::ST_MvSpdPct);
    // Of several slowing by ice only the strongest counts.
    int slower = buffMgr->GetIntValueByType(BuffType::ST_IceSpdDown, 1, [](int a, int b) { return std::max(a, b); });
    // Base 4, 20% faster, slowed by 50 and 30: only 50 counts, so 4 * (1 - 0.3) = 2.8. The floor
    // of -100 stops the unit at most; slowing can't reverse it.
    return propertyMgr->UnitProperty.mvSpd * (1 + std::max(-100, faster - slower) / 100.0f);
}

// The length of `dir` doesn't set the speed, as the mover normalises it; MvSpd does. The direction
// holds until another order replaces it.
void Unit::MoveInDirection(platform::Vector3 dir) {
    if (Physics) Physics->SetMovingDir(dir);
}

// ---- animator

void Unit::SetAniFloat(const std::string& paramName, float value) {
    // While the model is hidden the value isn't remembered either, so RestoreAnimParams brings
    // back what held when it was last shown. The bool and int setters do the same.
    if (!UnitModel->activeSelf()) return;
    // Stored even without an animator, so that one found later can receive it.
    animParams->SetFloat(paramName, value);
    if (Animator) Animator->SetFloat(paramName, value);
}

void Unit::SetAniBool(const std::string& paramName, bool value) {
    if (!UnitModel->activeSelf()) return;
    animParams->SetBool(paramName, value);
    if (Animator) Animator->SetBool(paramName, value);
}

void Unit::SetAniInt(const std::string& paramName, int value) {
    if (!UnitModel->activeSelf()) return;
    animParams->SetInt(paramName, value);
    if (Animator) Animator->SetInt(paramName, value);
}

// Not remembered, as a replayed trigger would start a past action again.
void Unit::SetAniTrigger(const std::string& paramName) {
    if (UnitModel->activeSelf() && Animator) Animator->SetTrigger(paramName);
}

void Unit::PlayAnimByName(const std::string& animName, int layer, float timer) {
    if (UnitModel->activeSelf() && Animator) Animator->Play(animName, layer, timer);
}

// The getters ask the live animator, not the remembered values, and give 0 or false without one.
float Unit::GetAniFloat(const std::string& name) const { return Animator ? Animator->GetFloat(name) : 0; }
bool Unit::GetAniBool(const std::string& name) const { return Animator && Animator->GetBool(name); }
int Unit::GetAniInt(const std::string& name) const { return Animator ? Animator->GetInt(name) : 0; }
bool Unit::HasParam(const std::string& paramName) const { return Animator && Animator->HasParameter(paramName); }

// Writes straight to the animator, as the setters would refuse while the model is hidden.
void Unit::RestoreAnimParams() {
    if (!animParams || !Animator) return;
    for (auto& [name, value] : animParams->boolParams) Animator->SetBool(name, value);
    for (auto& [name, value] : animParams->intParams) Animator->SetInt(name, value);
    for (auto& [name, value] : animParams->floatParams) Animator->SetFloat(name, value);
}

} // namespace Tessar
