// The hero's bars, the hits that he takes, and his death.

#include <algorithm>

#include "app/audio_manager.h"
#include "app/data/difficulty_helper.h"
#include "app/data/player_config.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "app/venue.h"
#include "combat/effects/affix_helper.h"
#include "combat/effects/buff.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "combat/shield_ctrl.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/dungeon.h"
#include "foundation/fsm.h"
#include "foundation/game_const.h"
#include "foundation/math_utils.h"
#include "foundation/shader_util.h"
#include "foundation/ticks.h"
#include "guide/boss_train_vo.h"
#include "net/proto/records_generated.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"
#include "platform/render/material.h"
#include "services/analytics_sdk.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "units/carrier.h"
#include "units/model_render_ctrl.h"
#include "units/player.h"
#include "units/player_state.h"

namespace Tessar {

using Buff::BuffType;
using FSM::Player::PlayerFSMParam;
using platform::Color;
using platform::Ref;

// ---- bars

void Player::CostHealth(int cost) {
    // A negative cost heals, and 0 only trims to the limit and redraws. Die is raised just by the
    // blow that takes him from above 0 to 0: with 3 left, a cost of 5 does it, and later costs
    // don't repeat it.
    auto& hp = propertyMgr->UnitProperty.hp;
    bool alive = hp > 0;
    if (!alive) cost = std::max(cost, 0); // only a revival ends death
    hp = std::clamp(hp - cost, 0, std::max(0, HpMax()));
    if (auto main = UI::Panel<UIMain>()) main->SetHealth(hp, HpMax());
    if (alive && cost > 0 && hp == 0) FSM->SetTrigger(PlayerFSMParam::Die, true);
}

void Player::CostEnergy(int cost) {
    auto& ep = propertyMgr->UnitProperty.ep;
    // A cost above what is left is not refused; the bar stops at 0. A recovery stops at the limit.
    ep = std::clamp(ep - cost, 0, std::max(0, EpMax()));
    if (auto main = UI::Panel<UIMain>()) main->SetEnergy(ep, EpMax());
}

void Player::CostShild(int cost) {
    auto& es = propertyMgr->UnitProperty.es;
    es = std::clamp(es - cost, 0, std::max(0, EsMax()));
    if (auto main = UI::Panel<UIMain>()) main->SetShild(es, EsMax());
}

void Player::FullHp() {
    // Written directly because CostHealth doesn't heal the dead; this fills the bar from 0 too.
    // The call after it trims and redraws.
    propertyMgr->UnitProperty.hp = HpMax();
    CostHealth(0);
}

void Player::FullEnergy() {
    propertyMgr->UnitProperty.ep = EpMax();
    CostEnergy(0);
}

void Player::FullShield() {
    propertyMgr->UnitProperty.es = EsMax();
    CostShild(0);
}

void Player::RecoverHp(int heal) {
    constexpr Color Green{0, 1, 0, 1};
    RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, Green, GameContext::game->config.matColorTime);
    // Healing interrupts the shield's machine just as a hit does.
    ShieldCtrl->FSM->SetTrigger(PlayerFSMParam::ShieldInterrupt, true);
    if (auto hud = UI::Panel<UIHUD>())
        hud->ShowHudNum(transform()->position(), heal, Green, false, Battle::DamageAttr::None);
    // The number shown above is the whole heal, though the bar may take less: 5 for a hero at 9 of
    // 10 shows 5 and adds 1.
    CostHealth(-heal);
}

void Player::RecoverEp(int value) {
    CostEnergy(-value);
    ShowFlash(true);
}

void Player::ShowFlash(bool show) {
    if (!_flashParticle) return;
    // Stopped first, so that a flash still playing starts over.
    _flashParticle->Stop();
    if (show) _flashParticle->Play();
}

void Player::SetWeaponEnergy(int cost) {
    if (auto main = UI::Panel<UIMain>()) main->SetWeaponEnergyCost(cost);
}

void Player::OnHpUpdate(const std::any&) {
    if (auto main = UI::Panel<UIMain>()) main->SetHealth(propertyMgr->UnitProperty.hp, HpMax());
}

// Health and energy recover on separate timers. Both stand still while he is dead or no affixes
// apply.
void Player::UpdateAffixRecovery() {
    using Battle::Affix::AffixHelper;
    auto& affixes = Dungeon::CurrentAffixes();
    if (affixes.empty() || !IsAlive()) return;
    auto recover = [&](AffixFeatureType feature, float& time, void (Player::*cost)(int)) {
        if (!AffixHelper::HasFeature(affixes, feature)) return;
        // With several affixes of one feature the shortest interval wins.
        float interval =
            AffixHelper::GetFeatureFloatValue(affixes, feature, [](float a, float b) { return std::min(a, b); });
        time += platform::time::Delta();
        // Each tick gives one point, passed as a negative cost, so the limits are kept by the cost
        // methods.
        if (int ticks = TakeTicks(time, interval)) (this->*cost)(-ticks);
    };
    recover(AffixFeatureType::HpAutoRecover, _hpRecoverTime, &Player::CostHealth);
    recover(AffixFeatureType::EpAutoRecover, _epRecoverTime, &Player::CostEnergy);
}

// ---- buffs

void Player::OnBuffUpdate(const std::any& param) {
    // The parameter must hold a Buff::BuffUpdate itself; any other type makes the cast throw.
    auto update = std::any_cast<Buff::BuffUpdate>(param);
    auto& now = propertyMgr->UnitProperty;
    // Only a buff being added brings a gift. On removal this is 0, and the cases below just fit
    // the bar to the new limit.
    int more = update.added && update.buff && !update.buff->Params_int.empty() ? update.buff->Params_int[0] : 0;
    more = std::max(0, more); // a raised limit comes filled
    switch (update.type) {
    case BuffType::ST_InverseSpace: UpdateInverseSpace(); break;
    case BuffType::ST_EpMax:
        // With 50 of 100 and a buff of 20, he has 70 of 120. The call with 0 trims and redraws.
        now.ep += more;
        CostEnergy(0);
        break;
    case BuffType::ST_HpMax:
        // A living hero keeps at least 1, and a dead one isn't raised by a higher limit.
        if (IsAlive()) now.hp = std::clamp(now.hp + more, 1, std::max(1, HpMax())); // no limit kills
        if (auto main = UI::Panel<UIMain>()) main->SetHealth(now.hp, HpMax());
        break;
    // The shield gets no points here; it is only held to its limit and redrawn.
    case BuffType::ST_EsMax: CostShild(0); break;
    case BuffType::ST_EpCost: SetWeaponEnergy(EpCost()); break;
    default: break;
    }
}

// Inside that space his enemies don't find him.
void Player::UpdateInverseSpace() {
    // Reads the buffs and not the event, so losing one of two such buffs leaves him inside.
    bool inside = buffMgr->HasBuffType(BuffType::ST_InverseSpace);
    gameObject()->SetTag(inside ? GameTag::Untagged : GameTag::Player);
    std::shared_ptr<const platform::Material> material;
    if (inside && playerConfig) material = playerConfig->InverseSpaceMaterial;
    RenderCtrl->ChangeMaterial(Enums::ModelRenderType::InverseSpace, material, 0);
    RenderCtrl->SetShadowActive(!inside);
    for (auto& weapon : WeaponCtrl->GetWeaponList()) {
        if (!weapon) continue;
        if (inside) weapon->ChangeMaterial(material);
        else weapon->RestoreMaterial();
    }
}

// ---- hits

void Player::TakeDamage(Battle::Damage& damage) {
    // Filters the hit first, then shows it, then takes it from shield and health, and last runs
    // the after-hit skills and the push. The dead ignore it, and a carrier takes it in his place.
    if (!IsAlive()) return;
    if (PlayerCarrier) return PlayerCarrier->TakeDamae(damage);
    SkillMoment moment{.hit = &damage, .unit = this, .source = damage.source};
    // Runs before the checks below, so a skill can still change the damage or add a buff that they
    // will see.
    TriggerSkill(TriggerSkillType::BeDamagedPre, moment);
    if (!canHurt || buffMgr->HasBuffType(BuffType::ST_Invincible)) return;
    // Closes him to further hits until UpdateHurtProtection opens him again. Hits turned away
    // above don't start this span.
    canHurt = false;
    // The buff is used up by one hit, which costs nothing, and shieldProtect selects the shield's
    // own span of protection.
    if (buffMgr->HasBuffType(BuffType::ST_Protect)) {
        buffMgr->RemoveBuffByType(BuffType::ST_Protect);
        shieldProtect = true;
        return;
    }

    auto& config = GameContext::game->config;
    if (auto main = UI::Panel<UIMain>()) main->ShowHurt();
    AudioManager::Instance().PlayHeroSE(&AudioConfigPlayer::HurtClip);
    if (playerConfig->hurtMaterial) ChangeHurtMaterial(config.matColorTime);
    else RenderCtrl->ChangeMaterialColor(ShaderUtil::HitId, {1, 0, 0, 1}, config.matColorTime);
    ShieldCtrl->FSM->SetTrigger(PlayerFSMParam::ShieldInterrupt, true);
    _shakeTime = 0.2f;

    int total = damage.CalcTotalDamage();
    int poison = buffMgr->GetIntValueByType(BuffType::ST_PoisonAmplifyDamage, 1, Buff::BuffUtil::IntMax);
    // Poison is a percentage on top: 10 damage with 20 becomes 12.
    total += MathUtils::RoundToInt(static_cast<float>(total) * static_cast<float>(poison) * 0.01f);

    auto& es = propertyMgr->UnitProperty.es;
    if (es >= 1) {
        TriggerSkill(_superShield ? TriggerSkillType::SuperShieldCost : TriggerSkillType::ShieldCost, moment);
        // With the shield at 5, a hit of 3 takes 4 from an ordinary shield and 1 from a super
        // shield.
        total = _superShield ? 1 : total + 1; // a raised shield pays a point of its own
    }
    if (es < total) {
        // Health goes first because es refers to the live value, which CostShild empties. A hit of
        // 5 on a shield of 2 makes a total of 6: 4 from health, 2 from the shield.
        CostHealth(total - es);
        CostShild(es);
    } else {
        CostShild(total);
    }
    // A hit of 0 on a bare hero triggers neither side's skills; against a shield the total is at
    // least 1.
    if (total > 0) {
        TriggerSkill(TriggerSkillType::BeDamagedPost, moment);
        if (damage.source) damage.source->TriggerSkill(TriggerSkillType::DmgPost, moment);
    }

    // Checked after the costs, so that a killing blow raises Die without Shift beside it.
    if (IsAlive() && damage.hurtDir) {
        hurtDir = *damage.hurtDir;
        FSM->SetTrigger(PlayerFSMParam::Shift, true);
    }
}

// Starts protection without a hit. Unless resetTime is set, time already counted stays and
// shortens the span.
void Player::HurtProtect(bool resetTime) {
    canHurt = false;
    if (resetTime) hurtTimer = 0;
}

void Player::ChangeHurtMaterial(float duration) {
    if (playerConfig->hurtMaterial)
        RenderCtrl->ChangeMaterial(Enums::ModelRenderType::None, playerConfig->hurtMaterial, duration);
}

void Player::UpdateHurtProtection() {
    if (canHurt) return;
    auto& config = GameContext::game->config;
    hurtTimer += platform::time::Delta();
    if (hurtTimer < (shieldProtect ? config.ShieldProtectTime : config.HurtProtectTime)) return;
    hurtTimer = 0;
    canHurt = true;
    // If left set, it would give the next ordinary hit the shield's span.
    shieldProtect = false;
}

// ---- super shield

float Player::GetSuperShieldCD() const {
    // A time of 0 means that it has not gone off yet, so the first super shield comes without a
    // wait.
    if (_superShield || !buffMgr->HasBuffType(BuffType::ST_SuperShield) || _lastOffSuperShieldTime == 0) return 0;
    return std::max(0.0f, _lastOffSuperShieldTime + GameConst::SuperShieldCD - platform::time::SinceStart());
}

void Player::UpdateSuperShield() {
    bool wanted = buffMgr->HasBuffType(BuffType::ST_SuperShield);
    // While the shield is up the wait is 0, so losing the buff takes effect at once; only getting
    // it back has to wait.
    if (wanted == _superShield || GetSuperShieldCD() > 0) return;
    _superShield = wanted;
    if (!wanted) _lastOffSuperShieldTime = platform::time::SinceStart();
    if (auto main = UI::Panel<UIMain>()) main->SetShildColor(wanted ? Color{0, 0.827451f, 0.6039216f, 1} : Color{});
}

// ---- death

std::optional<int> Player::RelivesLeft() const {
    // An empty result means that no limit applies here, which differs from 0, none left. A count
    // of 1, with 1 more from affixes and 1 used, leaves 1. The floor of 0 covers affixes that
    // lower the count below what was used.
    if (auto& dungeon = SceneMain::Instance().Dungeon; dungeon && dungeon->Difficulty() >= 1) {
        int more = Battle::Affix::AffixHelper::GetFeatureIntValue(Dungeon::CurrentAffixes(),
                                                                  AffixFeatureType::ReliveTimesChange);
        return std::max(0, GameContext::game->config.ReliveCount + more - dungeon->reliveTimes);
    }
    constexpr int BossTrainRelives = 2;
    if (GameContext::curScene != SceneType::BossTrain || !GameContext::bossTrainData) return {};
    return std::max(0, BossTrainRelives - GameContext::bossTrainData->reliveTimes);
}

void Player::TellAnalyticsOfDeath() const {
    int difficulty = DifficultyHelper::GetCurCityDifficulty();
    // Without a difficulty nothing is sent, not even the boss.
    if (difficulty <= 0) return;
    AnalyticsSdk::DieInDiff(difficulty);

    int bossId = Venue::Here().BossId();
    if (bossId != 0) AnalyticsSdk::KillByBoss(difficulty, bossId);
}

void Player::DeathEnd() {
    if (!FSM->IsInState(PlayerState::DIE)) return; // he was brought back before he lay still
    TellAnalyticsOfDeath();
    // An empty optional also differs from 0, so where no limit applies the revival window opens as
    // well.
    if (RelivesLeft() != 0) {
        UI::Open(UI::RELIVE);
        return;
    }
    // With none left, the way back to the hall runs from this dialog's callback and not from here.
    UIDialog::ShowLast("您已死亡，准备回基地。", [] {
        SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
        TransitionHelper::ToHall();
    });
}

} // namespace Tessar
