/*
 * Runs a summoned pet from one summons to the next: its target, attacks, hits taken and return to
 * rest. InitComponents and InitFSM build it once and leave it inactive; OnSpwan and OnDespwan then
 * frame each life and must undo whatever the last one left. Two state machine layers, one for
 * decisions and one for movement, share a controller, and the methods here talk to them through
 * triggers. The target, the cooldowns and the hit points are the state that both sides rely on.
 */
#include "enemies/pets/pet.h"

#include "app/data/pet_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/bullets/bullet_curve_ctrl.h"
#include "combat/effects/affix.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/buff.h"
#include "combat/property.h"
#include "dungeon/drop_manager.h"
#include "enemies/behaviour/plans.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet_fsm.h"
#include "foundation/event_dispatcher.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "foundation/shader_util.h"
#include "platform/core/time.h"
#include "platform/physics/character_controller.h"
#include "platform/physics/physics.h"
#include "platform/render/material.h"
#include "platform/scene/layers.h"
#include "units/model_render_ctrl.h"
#include "units/player.h"
#include "units/ragdoll_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {

using Buff::BuffType;
using FSM::Pet::PetFSMParam;
using platform::Vector3;

Pet::Pet(std::shared_ptr<const Tessar::PetConfig> config) : PetConfig(std::move(config)) {}
Pet::~Pet() = default;

// ---- set-up

void Pet::InitComponents() {
    Unit::InitComponents();
    SetAnimator();
    propertyMgr = std::make_unique<Property::PetPropertyMgr>();
    propertyMgr->InitByUnitId(PetConfig->petId);
    BulletCurveCtrl = std::make_unique<Tessar::BulletCurveCtrl>(this);
    _checkCollier = GetComponent<platform::CapsuleCollider>();
    eventDispatcher->Add(Event::EventType::BuffUpdate, {this, &Pet::OnBuffUpdate});
    // It stays inactive until OnSpwan switches it on.
    gameObject()->SetActive(false);
}

void Pet::InitFSM() {
    FSM = std::make_unique<FSM::FSMCtrl>();
    FSM->SetLayerFSM(0, MakeDecisions());
    FSM->SetLayerFSM(1, platform::Make<FSM::PetMoveFSM>(0, this));
    FSM->Start();
}

platform::Own<FSM::FSMBase> Pet::MakeDecisions() { return platform::Make<FSM::PetFSM>(0, this); }

void Pet::OnSpwan(int skillId, int skillIndex) {
    // Resets just the PetLife part of the object and leaves components and config alone. It has to
    // come before the assignments below, or it could wipe them.
    static_cast<PetLife&>(*this) = {};
    SkillId = skillId;
    SkillIndex = skillIndex;
    IsActive = true;
    Ragdoll->Enable(false);
    // It starts afresh: nothing stays from an earlier time.
    while (!AffixMgr->Affixs.empty()) AffixMgr->RemoveAffix(AffixMgr->Affixs.back().get());
    buffMgr->RemoveAll();
    // The configured affix is added after the old ones and the buffs are cleared; earlier, it
    // would be removed with them.
    auto& affix = GameContext::game->config.PetAffix;
    if (affix.affixId > 0) Battle::Affix::AffixHelper::CreateAffix(affix.affixId, affix.level, this, this);
    RenderCtrl->SetEnable(true);
    RenderCtrl->SetShadowActive(true);
    // Loads the properties again, because OnDespwan left the hit points at 0 and the last life may
    // have changed others.
    propertyMgr->InitByUnitId(PetConfig->petId);
    SetBodyEnabled(true);
    gameObject()->SetActive(true);
    FSM->SetTrigger(PetFSMParam::Search, true);
}

// Whatever it was doing ends: a fall, a run or a change of shape must not go on at its next summons.
void Pet::OnDespwan() {
    IsActive = false;
    FSM->GetFSM(0)->ChangeState(PetBehaveType::Idle);
    FSM->GetFSM(1)->ChangeState(PetBehaveType::PetStand);
    FSM->SetIntParam(PetFSMParam::MoveType, 0);
    // Comes after the state changes, so that a trigger set on the way out can't start something at
    // the next summons.
    FSM->ResetTriggers();
    MoveInDirection(Vector3(0));
    _target = nullptr;
    propertyMgr->UnitProperty.hp = 0; // else enemies would fight on against nobody
    gameObject()->SetActive(false);
}

// The pet, or the smoke that carries its wreck: right below the root of all pets.
static platform::Ref<platform::Transform> Outermost(const Pet& pet) {
    // Climbs until the parent is the topmost object. For root, smoke, pet it returns the smoke;
    // for root, pet it returns the pet itself.
    auto body = pet.transform();
    while (body->parent() && body->parent()->parent()) body = body->parent();
    return body;
}

void Pet::SetPetActiveState(bool flag) {
    _hasHide = !flag;
    // Both are switched because the pet may hang below its smoke; otherwise they are the same
    // object and the second call repeats the first.
    for (auto& body : {transform(), Outermost(*this)}) body->gameObject()->SetActive(flag);
}

void Pet::PutAt(Vector3 place) { Outermost(*this)->SetPosition(place); }

void Pet::SetBodyEnabled(bool on) {
    if (_checkCollier) _checkCollier->SetEnabled(on);
    if (auto controller = Physics->CharCtrl()) controller->SetEnabled(on);
    Physics->SetEnabled(on);
}

void Pet::DoUpdate() {
    // While hidden, the attack cooldown and the skill timer stand still as well, and go on from
    // there when it is shown.
    if (_hasHide) return;
    Unit::DoUpdate();
    _atkCdTimer.DoUpdate();
    PartSkillCdTimer += platform::time::Delta();
}

// ---- its surroundings

float Pet::DistanceTo(const Unit& other) const {
    return platform::Distance(transform()->position(), other.transform()->position());
}

float Pet::DistanceToHero() const { return DistanceTo(*GameContext::hero); }

float Pet::AtkRange() const { return PetConfig->atkRange + buffMgr->GetFloatValueByType(BuffType::ST_AtkRg); }

void Pet::CheckEnemyInView() {
    if (!EnemyManager::Exist()) return;
    // Only ever sets the flag. It is not taken back here when the last enemy leaves the view.
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemies())
        if (DistanceTo(*enemy) <= PetConfig->veiwRange) HasEnemyInView = true;
}

void Pet::SelectTarget() {
    _target = nullptr;
    if (!EnemyManager::Exist()) return;
    Vector3 at = transform()->position();
    constexpr uint32_t walls = platform::layers::Set({GameLayer::Wall});
    float nearest = PetConfig->veiwRange;
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) {
        float distance = DistanceTo(*enemy);
        // An enemy exactly at the view range still counts while there is no target; after that
        // only a strictly nearer one does.
        if (_target ? distance >= nearest : distance > nearest) continue;
        Vector3 way = enemy->transform()->position() - at;
        // The ray starts half a unit up and ends at the enemy's distance, so walls behind it don't
        // matter. `nearest` shrinks only after this test: with one enemy at 3 behind a wall and
        // another at 6 in the open, the one at 6 is chosen.
        if (platform::physics::Raycast(at + platform::Up * 0.5f, way, distance, {.layers = walls})) continue;
        _target = enemy;
        nearest = distance;
    }
    // With nobody to aim at, it faces the way it walks again.
    if (!_target) return Physics->TurnTo(TurnType::FollowMoving, 0);
    Vector3 goal = _target->transform()->position();
    transform()->LookAt({goal.x, at.y, goal.z});
    Physics->TurnTo(TurnType::Fixed, 0);
}

void Pet::RotateToTarget(Vector3 position, float share) { TurnBy(*this, position - transform()->position(), share); }

// ---- attacks

void Pet::StartAtkCount() { _atkCdTimer.Start(PetConfig->atkInterval); }
bool Pet::CanAttack() const { return !_atkCdTimer.IsCD(); }

void Pet::BeginActiveSkill() {
    // PartSkillCdTimer counts up in DoUpdate, so the skill is ready once it has reached the
    // cooldown. If it is not, the timer is left to go on.
    simulateActiveSkill = PartSkillCdTimer >= PetConfig->ActPartSkillCd;
    if (!simulateActiveSkill) return;
    PartSkillCdTimer = 0;
    TriggerSkill(TriggerSkillType::UseCharSkillPost, {.unit = this});
}

void Pet::EndActiveSkill() {
    // The exchange clears the flag as it reads it, so the exit is triggered once for each skill
    // that really began, however often this is called.
    if (std::exchange(simulateActiveSkill, false)) TriggerSkill(TriggerSkillType::UseCharSkillAndExit, {.unit = this});
}

void Pet::StartMoveAnim() { SetAniFloat("Speed", 1); }
void Pet::StopMoveAnim() { SetAniFloat("Speed", 0); }
void Pet::StartAttackAnim() { SetAniTrigger("Attack"); }

// ---- hits

void Pet::TakeDamage(Battle::Damage& damage) {
    if (FSM->IsInState(PetBehaveType::Recover)) return;
    // A hit on a pet without hit points costs nothing more and sets off no skills; it only tells
    // the state machine.
    if (!IsAlive()) return FSM->SetTrigger(PetFSMParam::Damage, true);
    SkillMoment moment{.hit = &damage, .unit = this, .source = damage.source};
    if (!GetsThrough(moment)) return;
    // The heavier the pet, the smaller the shift: a shock of 30 gives 0.5 at a weight of 60. The
    // cast keeps the division from cutting off fractions.
    HurtShiftSpd = static_cast<float>(damage.shock) / propertyMgr->UnitProperty.weight;
    LoseHp(damage.CalcTotalDamage(), moment);
}

bool Pet::GetsThrough(const SkillMoment& moment) {
    // Runs before the buffs are tested, so a skill it sets off can still shield the pet from this
    // very hit.
    TriggerSkill(TriggerSkillType::BeDamagedPre, moment);
    // Tested before the protection, which is used up by a single hit and so isn't wasted while the
    // pet is invincible.
    if (buffMgr->HasBuffType(BuffType::ST_Invincible)) return false;
    if (!buffMgr->HasBuffType(BuffType::ST_Protect)) return true;
    buffMgr->RemoveBuffByType(BuffType::ST_Protect);
    return false;
}

void Pet::LoseHp(int value, const SkillMoment& moment) {
    propertyMgr->UnitProperty.hp -= value;
    bool knockedOut = !IsAlive(); // by this hit, and not by one that it sets off
    // A hit worth less than 1 sets off no skills on either side, but still reaches the state
    // machine below.
    if (value >= 1) {
        TriggerSkill(TriggerSkillType::BeDamagedPost, moment);
        if (moment.source) moment.source->TriggerSkill(TriggerSkillType::DmgPost, moment);
    }
    moment.hit->AddGUID(guid);
    FSM->SetTrigger(PetFSMParam::Damage, true);
    float flash = GameContext::game->config.enemyMatColorTime;
    // Asks again instead of using knockedOut, because the skills above may have changed the hit
    // points.
    if (IsAlive()) RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, {1, 0, 0, 1}, flash);
    auto winner = moment.source;
    if (!knockedOut || !winner || !winner->propertyMgr) return;
    auto& random = RandomMananger::Instance();
    auto& gains = winner->propertyMgr->UnitProperty;
    // Each gain has its own roll, so one knock-out may bring all three or none. A rate of 0.25
    // pays in about a quarter of the cases.
    if (random.Next(0.0f, 1.0f) < gains.hpAbsorbRate) winner->RecoverHp(gains.hpAbsorbValue);
    if (random.Next(0.0f, 1.0f) < gains.epAbsorbRate) winner->RecoverEp(gains.epAbsorbValue);
    if (random.Next(0.0f, 1.0f) < gains.wealthRate)
        DropManager::Instance().DropGoldCoin(gains.wealthValue, transform()->position(), true, 0);
}

void Pet::EnterRecover() {
    SetBodyEnabled(false);
    SetAniTrigger("Die");
}

void Pet::ExitRecover() {
    SetBodyEnabled(true);
    PlayAnimByName("Idle", 0, 0);
}

// While it can't be seen, enemies shoot past it.
void Pet::OnBuffUpdate(const std::any& param) {
    if (std::any_cast<Buff::BuffUpdate>(param).type != BuffType::ST_InverseSpace) return;
    // Asks the buff manager for the present state, so one handler serves both the start and the
    // end of the buff.
    bool unseen = buffMgr->HasBuffType(BuffType::ST_InverseSpace);
    gameObject()->SetTag(unseen ? GameTag::Untagged : GameTag::Pet);
    auto material = unseen ? PetConfig->InverseSpaceMaterial.get() : nullptr;
    RenderCtrl->ChangeMaterial(Enums::ModelRenderType::InverseSpace, material, 0);
    RenderCtrl->SetShadowActive(!unseen);
}

} // namespace Tessar
