// What a hit does to an enemy, and how it dies.

#include <algorithm>

#include "app/audio_manager.h"
#include "app/data/enemy_config.h"
#include "app/effect_limit_manager.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/bullets/bullet_curve_ctrl.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/buff.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "combat/resist_helper.h"
#include "combat/shield_ctrl.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "enemies/behaviour/enemy_fsm.h"
#include "enemies/behaviour/enemy_skill.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/traps/trap.h"
#include "enemies/traps/trap_manager.h"
#include "foundation/game_const.h"
#include "foundation/math_utils.h"
#include "foundation/random_mananger.h"
#include "foundation/shader_util.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "platform/tween/tween.h"
#include "ui/ui_hud.h"
#include "units/model_render_ctrl.h"
#include "units/player_state.h"
#include "units/ragdoll_ctrl.h"
#include "units/unit_physics.h"

namespace Tessar {

using Battle::ResistHelper;
using Battle::Affix::AffixHelper;
using Buff::BuffType;
using platform::Vector3;
using Param = FSM::Enemy::EnemyFSMParam;

// ---- hits

void Enemy::TakeDamage(Battle::Damage& damage) {
    // A skill triggered further down may hit this same enemy again through this method, so life is
    // tested anew after the skills have run.
    if (!IsAlive()) return;
    platform::Ref<Unit> self = this;
    TriggerSkill(TriggerSkillType::BeDamagedPre, {&damage, self, damage.source});
    if (!IsAlive() || buffMgr->HasBuffType(BuffType::ST_Invincible)) return;
    // The protection swallows the whole hit and is spent by it: no loss, no number and no trigger
    // for the state machine.
    if (buffMgr->HasBuffType(BuffType::ST_Protect)) return buffMgr->RemoveBuffByType(BuffType::ST_Protect);

    if (enemyClip) AudioManager::Instance().PlaySE(enemyClip->hurtClip, false);
    platform::Color color;
    int value = DamageValue(damage, color);
    LoseHp(value);
    // A shock of 6 on a weight of 2 gives 3. The rate is kept for later: OnHurtStateEnter moves by
    // it and OnDieStateEnter makes a force of it.
    shiftBackRate = static_cast<float>(damage.shock) / propertyMgr->UnitProperty.weight;
    bool takenAlong = platform::RefCast<Boss_Common>(damage.source) != nullptr; // by a boss that dies: that's no hit
    if (auto hud = UIHud(); hud && !takenAlong)
        hud->ShowHudNum(transform()->position(), value, color, false, damage.GetMainDamageAttr());
    if (ShieldCtrl) ShieldCtrl->FSM->SetTrigger(FSM::Player::PlayerFSMParam::ShieldInterrupt, true);

    // A hit resisted down to 0 brings neither energy nor post-hit skills, though it still flashes
    // and may set the Damage trigger.
    if (value >= 1) {
        auto& random = RandomMananger::Instance();
        if (damage.CloseAttack && random.Next(0.0f, 1.0f) < GameContext::game->config.CloseAttackEpDropRate)
            DropManager::Instance().DropEnergy(100, transform()->position(), true, 0);
        TriggerSkill(TriggerSkillType::BeDamagedPost, {&damage, self, damage.source});
        if (damage.source) damage.source->TriggerSkill(TriggerSkillType::DmgPost, {&damage, self, damage.source});
    }
    damage.AddGUID(guid);
    auto from = damage.source ? damage.source->transform() : nullptr;
    blow = from ? MathUtils::Flat(transform()->position() - from->position()) : Vector3(0);

    // One of those skills may have hit it again, and killed it: each death is told once.
    if (IsAlive()) {
        RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, {1, 0, 0, 1}, GameContext::game->config.enemyMatColorTime);
    } else if (!std::exchange(deathClaimed, true) && damage.source && damage.source->propertyMgr) {
        // Say a hit leaves 5 hit points and a post-hit skill deals 5 more: the inner call sets
        // deathClaimed and tells its source, and the outer one finds the flag set and stays quiet.
        // A death without a source sets the flag too.
        damage.source->TriggerSkill(TriggerSkillType::KillPost,
                                    {.hit = &damage, .unit = self, .source = damage.source});
        damage.source->TriggerSkill(TriggerSkillType::KillUnit, {.unit = self});
    }
    // A hit doesn't pull a living enemy out of preparing or making an attack. A dead one gets the
    // trigger in whatever state it is.
    if (!IsAlive() || !(FSM->IsInState(EnemyBehaveType::PREATTACK) || FSM->IsInState(EnemyBehaveType::ATTACK)))
        FSM->SetTrigger(Param::Damage, true);
    OnHurtDieState();
}

// Resistance comes first, and the poison percentage is laid on what it leaves: with 250 left and
// 20 percent, 50 is added, which makes 300.
int Enemy::DamageValue(Battle::Damage& damage, platform::Color& color) const {
    auto resisted = ResistHelper::ResistDamageValue(damage, *buffMgr);
    color = resisted.color;
    int value = resisted.dmgValue;
    if (buffMgr->HasBuffType(BuffType::ST_ResistPoison)) return value;
    int poison = buffMgr->GetIntValueByType(BuffType::ST_PoisonAmplifyDamage, 1, Buff::BuffUtil::IntMax); // percent
    // The product is taken in 64 bits, since a large percentage of a large hit could overflow an
    // int.
    return value + MathUtils::RoundToInt(static_cast<float>(int64_t{poison} * value) * 0.01f);
}

// Shield points go first and only the rest reaches the hit points: 50 against a shield of 30 takes
// 20 hit points and leaves the shield at 0. Hit points are reckoned before the shield is
// overwritten, as they need its old value.
void Enemy::LoseHp(int value) {
    auto& stats = propertyMgr->UnitProperty;
    if (!ShieldCtrl || stats.es < 1) {
        stats.hp -= value;
        return;
    }
    if (value > stats.es) stats.hp -= value - stats.es;
    stats.es = std::max(0, stats.es - value);
}

// A negative amount works as a loss: -50 on 30 hit points leaves -20, and the Damage trigger then
// takes the place of the green flash.
void Enemy::RecoverHp(int heal) {
    if (!IsAlive()) return;
    propertyMgr->UnitProperty.hp += heal;
    constexpr platform::Color green{0, 1, 0, 1};
    if (auto hud = UIHud()) hud->ShowHudNum(transform()->position(), heal, green, false, Battle::DamageAttr::None);
    if (IsAlive())
        RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, green, GameContext::game->config.enemyMatColorTime);
    else FSM->SetTrigger(Param::Damage, true);
}

void Enemy::OnHurtStateEnter() {
    MoveAt(-shiftBackRate, transform()->forward());
    FSM::Enemy::EnemyFSMHelper::ChangeMoveType(*this, EnemyMoveType::BackMove, true);
}

void Enemy::OnHurtReady() { SetAniBool("BIsHurt", false); }

// ---- death

void Enemy::OnDieStateEnter() {
    // Ends what the enemy was doing, throws the body, then leaves loot and effect. A ragdoll is
    // pushed by force and cleared away by DieDestroy; without one, the death animation and FlyBack
    // take over.
    ReleaseHurtPoint();
    SkillCtrl->EndAll();
    if (enemyClip) AudioManager::Instance().PlaySE(enemyClip->dieClip, false);
    HideArrow();
    BulletCurveCtrl->StopAllBullet();
    buffMgr->RemoveAll();

    // A zero vector can't be normalised, and a hit without a source, or from one on the same spot,
    // leaves just that. So this test has to come first.
    if (platform::Length(blow) < 0.1f) blow = -transform()->forward(); // nobody else did it
    blow = platform::Normalize(blow);
    bool ragdoll = Ragdoll->HasRagdoll() && gameObject()->activeInHierarchy(); // it may die before it is seen
    if (ragdoll) {
        auto& config = GameContext::game->config;
        Ragdoll->Enable(true);
        RenderCtrl->SetShadowActive(false);
        // A rate of 1 is raised to 2.5, 4 stays as it is, and 9 is cut to 6.
        float force = std::clamp(shiftBackRate, 2.5f, 6.0f); // also of what doesn't push, and of a rocket
        Vector3 push = blow * config.enemyHorizontalForce * force;
        Ragdoll->AddForce({push.x, config.enemyVerticalForce * force, push.z});
    } else {
        SetAniBool("BIsDead", true);
    }
    SetSelected(false);
    SetBodyEnabled(false);
    // Read before FlyBack starts to move the body, so that loot and effect appear where it died.
    Vector3 at = transform()->position();
    CalcDrop(at);
    if (!ragdoll) FlyBack();

    auto effect = enemyData_->enemyDieEffect.get();
    if (effect && EffectLimitManager::Instance().CheckAndShow(effect, at, 2)) {
        auto shown = effect->Instantiate();
        shown->transform()->SetPosition(at + platform::Up * 0.5f);
        shown->transform()->SetEulerAngles(transform()->eulerAngles());
        shown->DestroyAfter(2);
    }
    if (ragdoll) Physics->StartRoutine(DieDestroy());
}

// Expects blow at length 1, as OnDieStateEnter leaves it. The way shrinks with weight: 2 gives
// 3.5, cut to 2.4; 5 gives 1.4; 14 gives 0.5, too little to fly or even turn.
void Enemy::FlyBack() {
    constexpr float Force = 7, Furthest = 2.4f, Heavy = 0.7f, Body = 0.8f, Seconds = 0.4f; // units, but for the last
    constexpr uint32_t Solid = platform::layers::Set({GameLayer::Default, GameLayer::Wall, GameLayer::Decorate});
    float way = std::min(Force / propertyMgr->UnitProperty.weight, Furthest);
    if (enemyData_->enemyGrade == EnemyGrade::Boss || way < Heavy) return;
    Vector3 at = transform()->position();
    transform()->SetRotation(platform::LookRotation(-blow)); // the clips fall backwards
    // The ray reaches further than the flight by the room the body needs. For a way of 1.4 it is
    // 2.2 long; a wall at 1.5 shortens the way to 0.7, one at 0.5 to 0.
    if (auto hit = platform::physics::Raycast(at + platform::Up * 0.5f, blow, way + Body, {.layers = Solid}))
        way = std::max(hit->distance - Body, 0.0f);
    platform::tween::Move(transform(), at + blow * way, Seconds).SetEase(platform::Ease::OutQuad);
}

platform::Routine Enemy::DieDestroy() {
    co_await platform::Seconds{0.5f};
    OnDeathEnd();
    float dissolved = 0;
    // Takes about a second. The cap makes the last value written exactly 1: frames of 0.4 seconds
    // give 0.4, 0.8 and 1.
    while (dissolved < 1) {
        co_await platform::NextFrame{};
        dissolved = std::min(dissolved + platform::time::Delta(), 1.0f);
        RenderCtrl->SetMaterialFloat(ShaderUtil::DissolveThresholdId, dissolved);
    }
    Vanish();
}

// Leaves bullets and trap, then switches Physics off, which also marks that this has happened: a
// second call stops at the first line and leaves nothing twice.
void Enemy::OnDeathEnd() {
    if (!Physics->Enabled()) return Vanish(); // something has ended its dissolving
    auto place = transform();
    Vector3 lies = Ragdoll->Place();
    bool seen = gameObject()->activeInHierarchy(); // else it died before it came, and leaves nothing
    int bomb = AffixHelper::GetFeatureIntValue(Dungeon::LayerAffixes(), AffixFeatureType::BombDeathBulletCurve,
                                               [](int first, int) { return first; });
    platform::Ref<BulletCurveBase> curve;
    // The enemy's own death curve goes before the bomb of the layer's affixes; one death never
    // lays both.
    if (auto curvePrefab = enemyData_->enemyDeathCurve.get(); curvePrefab && seen) {
        BulletCurveCtrl->AddBulletCurve(*curvePrefab, place, nullptr, false);
        curve = BulletCurveCtrl->GetBulletCurve(*curvePrefab, place);
    } else if (bomb > 0 && seen) {
        BulletCurveCtrl->AddBulletCurve(bomb, place, nullptr, false);
        curve = BulletCurveCtrl->GetBulletCurve(place, bomb);
    }
    if (curve) {
        curve->transform()->SetPosition(lies + platform::Up);
        curve->CreateBullet();
    }
    if (auto trapPrefab = enemyData_->enemyDeathTrap.get(); trapPrefab && seen) {
        auto trap = trapPrefab->Instantiate();
        trap->transform()->SetPosition(lies);
        TrapManager::Instance().AddTrap(trap->GetComponent<TrapDef>());
    }
    Physics->SetEnabled(false);
    if (!Ragdoll->IsOn()) Vanish(); // else it dissolves first
}

// For a boss, the despawn removes the enemy from the pool that owns it, so that call has to stay
// last.
void Enemy::Vanish() {
    RenderCtrl->SetEnable(false);
    RenderCtrl->SetShadowActive(false);
    _owner->DespwanEnemy(this);
}

} // namespace Tessar
