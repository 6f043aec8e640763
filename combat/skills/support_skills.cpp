#include "combat/skills/support_skills.h"

#include <algorithm>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/data/weapon_data.h"
#include "app/effect_manager.h"
#include "app/game_context.h"
#include "combat/bullets/bullet.h"
#include "combat/bullets/bullet_curve_base.h"
#include "combat/bullets/bullet_group_manager.h"
#include "combat/effects/buff_factory.h"
#include "combat/effects/magic_circle.h"
#include "combat/property.h"
#include "combat/skills/element_skills.h"
#include "combat/skills/skill_parts.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/decorate.h"
#include "dungeon/drop_manager.h"
#include "enemies/pets/pet.h"
#include "enemies/pets/pet_manager.h"
#include "platform/assets/template.h"
#include "platform/core/time.h"
#include "units/player.h"

namespace Tessar::Skill {

using Battle::DamageAttr;
using Buff::BuffHelper;
using Buff::BuffType;

namespace {

constexpr int HpItem = 3003;

bool IsHero(platform::Ref<Unit> unit) { return unit && unit == GameContext::hero; }
bool IsPet(platform::Ref<Unit> unit) { return unit && unit->Type == Unit::TYPE_PET; }

int ClearBulletsAround(platform::Vector3 position, float range) {
    return BulletGroupManager::Instance().ClearEnemyBulletsByRange(position, range, range, platform::Forward, 180);
}

} // namespace

// ---- bullets that pass

void Skill_ThroughSupport::Init() { damageReducePct = IntOf(*skillCfg, 0); }

void Skill_ThroughSupport::Release() {
    Skill::Release();
    auto* damage = moment.hit;
    auto bullet = moment.bullet;
    if (!damage || !bullet) return;
    if (!bullet->throughSupport) {
        if (!IsCritical(*damage) || bullet->data.isThroughChar) return;
        bullet->data.isThroughChar = bullet->throughSupport = true;
    } else {
        float factor = std::max(0.0f, 1 + bullet->throughNum * damageReducePct * 0.01f);
        for (auto& part : damage->damages) {
            part.value = platform::RoundToInt(part.value * factor);
            part.store_value = platform::RoundToInt(part.store_value * factor);
        }
    }
    ++bullet->throughNum;
}

// ---- a buff that goes with the weapon in hand

void Skill_ScatterSupport::Give(platform::Ref<Unit> unit) {
    if (auto buff = AssetAt(skillCfg->RelationBuffs, 0)) BuffHelper::AddBuffGroup(buff, this, {unit});
}

void Skill_ScatterSupport::OnStart() {
    auto unit = GetSourceUnit();
    if (IsHero(unit) || IsPet(unit)) Give(unit);
}

void Skill_ScatterSupport::Release() {
    Skill::Release();
    auto unit = moment.unit;
    if (!IsHero(unit) && !IsPet(unit)) return;
    unit->buffMgr->RemoveBuffBySource(this);
    auto weapon = IsHero(unit) ? GameContext::hero->WeaponCtrl->GetCurWeapon() : nullptr;
    if (IsPet(unit) || (weapon && weapon->GetWeaponData()->hasBulletCurve)) Give(unit);
}

void Skill_ScatterSupport::OnRemoved() {
    auto unit = GetSourceUnit();
    if (IsHero(unit) || IsPet(unit)) unit->buffMgr->RemoveBuffBySource(this);
}

// ---- energy and hit points

void Skill_EpAbsorb::Init() {
    rate = PercentOf(*skillCfg, 0);
    ep = IntOf(*skillCfg, 1);
    effPref = AssetAt(skillCfg->Prefabs, 0);
}

void Skill_EpAbsorb::Release() {
    Skill::Release();
    if (!Chance(rate)) return;
    ShowEffect(effPref);
    if (IsHero(moment.source)) moment.source->RecoverEp(ep);
}

void Skill_Crystal::Init() {
    rate = PercentOf(*skillCfg, 0);
    minEp = IntOf(*skillCfg, 1);
    maxEp = IntOf(*skillCfg, 2);
}

void Skill_Crystal::Release() {
    Skill::Release();
    if (!Chance(rate)) return;
    platform::Ref<platform::Transform> from;
    if (moment.prop) from = moment.prop->transform();
    else if (moment.unit && moment.unit->Type == Unit::TYPE_ENEMY) from = moment.unit->transform();
    if (from) DropManager::Instance().DropEnergy(platform::random::Range(minEp, maxEp + 1), from->position(), true, 0);
}

void Skill_ShieldToEp::Init() { ep = IntOf(*skillCfg, 0); }

void Skill_ShieldToEp::Release() {
    Skill::Release();
    if (moment.hit && (IsHero(moment.unit) || IsPet(moment.unit))) moment.unit->RecoverEp(ep);
}

void Skill_KillDropHpRate::Init() { _extCd = FloatOf(*skillCfg, 0); }

bool Skill_KillDropHpRate::CanUseSkill() const { return platform::time::SinceStart() >= _lastSkillTimer + _extCd; }
void Skill_KillDropHpRate::UseSkill() { _lastSkillTimer = platform::time::SinceStart(); }

void Skill_KillDropHpRate::Release() {
    Skill::Release();
    auto* damage = moment.hit;
    auto killed = moment.unit;
    auto unit = GetSourceUnit();
    if (!CanUseSkill() || !damage || !IsCritical(*damage) || !killed || !killed->transform() || !unit) return;
    int percent = unit->buffMgr->GetIntValueByType(BuffType::ST_KillDropHpRate);
    if (percent <= 0 || !Chance(percent / 100.0f)) return;
    UseSkill();
    auto item = DataLoader::Instance().GetItem(HpItem);
    if (!item) return utils::Debugger::LogError("item {0} is missing", HpItem);
    auto& drops = DropManager::Instance();
    drops.AddDropObject(drops.DropItemCo(item, killed->transform()->position(), true));
}

// ---- against the enemies' bullets

void Skill_Cleaner::Init() {
    for (size_t i = 0; i < skillCfg->paramStrings.size(); ++i) {
        auto skill = SkillFactory::CreateSkill(IntOf(*skillCfg, i));
        if (!skill) continue;
        // Their first stage always takes.
        if (auto* fire = dynamic_cast<Skill_FireFlag*>(skill.get())) fire->fireFlagRate = 1;
        if (auto* ice = dynamic_cast<Skill_Ice*>(skill.get())) ice->spdDownRate = 1;
        if (auto* lightning = dynamic_cast<Skill_Lightning*>(skill.get())) lightning->stunRate = 1;
        skill->source = this; // and so they act for nobody
        skill->OnStart();
        skills.push_back(std::move(skill));
    }
}

void Skill_Cleaner::OnStart() {
    for (auto& skill : skills) skill->OnStart();
}

void Skill_Cleaner::Release() {
    Skill::Release();
    auto hero = GameContext::hero;
    if (!hero) return;
    ClearBulletsAround(hero->transform()->position(), 30);
    if (skills.empty() || !IsHero(GetSourceUnit())) return;
    auto& skill = skills[platform::random::Range(0, static_cast<int>(skills.size()))];
    Battle::Damage damage;
    damage.SetProp(hero->DamageProperty());
    damage.NatureDamageProperty = hero->NatureDamageProperty();
    for (auto& enemy : LivingEnemies()) {
        if (!enemy->transform()) continue;
        skill->ReleaseAt({.hit = &damage, .unit = enemy, .source = hero});
    }
}

void Skill_CleanerEx::Init() { bulletEpRate = PercentOf(*skillCfg, 0); }

void Skill_CleanerEx::Release() {
    Skill::Release();
    auto hero = GameContext::hero;
    if (!hero) return;
    int count = 0;
    for (auto& [id, groups] : BulletGroupManager::Instance().GetBulletGroupMap())
        for (auto& group : groups)
            if (group && group->IsActive && group->gameObject()->activeInHierarchy() && !group->IsPlayerBullet())
                count += static_cast<int>(std::ranges::count_if(group->bulletList, [](auto& bullet) {
                    return bullet && bullet->gameObject()->activeInHierarchy();
                }));
    ClearBulletsAround(hero->transform()->position(), 30);
    if (IsHero(GetSourceUnit())) hero->RecoverEp(platform::RoundToInt(count * bulletEpRate));
}

void Skill_ExplodeClearCloseBullet::Init() {
    range = FloatOf(*skillCfg, 0);
    effectId = IntOf(*skillCfg, 1);
    damageRate = PercentOf(*skillCfg, 2);
}

void Skill_ExplodeClearCloseBullet::Release() {
    Skill::Release();
    auto unit = GetSourceUnit();
    auto* damage = moment.hit;
    if (!unit || !unit->transform() || !damage) return;
    auto centre = unit->transform()->position();
    EffectManager::Instance().SpwanEffect(effectId, 2, centre, unit->transform());
    ClearBulletsAround(centre, range);
    int force = platform::RoundToInt(damage->CalcFullDamage() * damageRate);
    if (force <= 0) return;
    for (auto& enemy : LivingEnemies())
        if (enemy->transform() && enemy->IsAlive() && platform::Distance(enemy->transform()->position(), centre) <= range)
            Hurt(*enemy, force, DamageAttr::None, unit);
}

// ---- others

void Skill_PetProtect::Init() { _buff = AssetAt(skillCfg->RelationBuffs, 0); }

void Skill_PetProtect::Release() {
    Skill::Release();
    auto* damage = moment.hit;
    auto hero = moment.unit;
    if (!damage) return;
    auto pets = PetManager::Instance().GetPetList();
    auto pet = std::ranges::find_if(pets, [](auto& pet) {
        return pet->IsActive && pet->IsAlive() && pet->propertyMgr->UnitProperty.hp >= pet->PetConfig->petHp;
    });
    if (pet == pets.end()) return;
    Hurt(**pet, damage->CalcTotalDamage(), DamageAttr::None, nullptr);
    for (auto& part : damage->damages) part.value = part.store_value = 0;
    if (_buff) BuffHelper::AddBuffGroup(_buff, IsHero(hero) ? SourceId(hero) : SourceId(), {platform::Ref<Unit>(*pet)});
}

void Skill_Damage::Init() { dmgValue = IntOf(*skillCfg, 0); }

void Skill_Damage::Release() {
    SelectTargets();
    if (targets.empty()) return utils::Debugger::LogError("没有释放目标!");
    if (dmgValue <= 0) return;
    auto hit = targets; // a hit may set this skill off again
    for (auto& target : hit)
        if (target) Hurt(*target, dmgValue, DamageAttr::None, nullptr);
}

void Skill_GenBuffGroup::Release() {
    Skill::Release();
    auto unit = GetSourceUnit();
    if (!unit) return;
    for (auto& buff : skillCfg->RelationBuffs)
        if (buff) BuffHelper::AddBuffGroup(buff, this, {unit});
}

void Skill_GenMagicCircle::Init() { magicCircleCfg = AssetAt(skillCfg->RelationMagicCircles, 0); }

void Skill_GenMagicCircle::Release() {
    Skill::Release();
    auto unit = moment.unit;
    if (unit && unit->transform() && magicCircleCfg)
        MagicCircleHelper::CreateMagicCircle(magicCircleCfg, unit->transform()->position());
}

void Skill_GenBulletCurve::Init() {
    bulletCurve = AssetAt(skillCfg->RelationBulletCurves, 0);
    auto& params = skillCfg->paramStrings;
    isolated = !params.empty() &&
               std::ranges::equal(params[0], std::string_view("true"), {}, [](char c) { return std::tolower(c); });
}

void Skill_GenBulletCurve::Release() {
    Skill::Release();
    auto unit = moment.unit;
    if (!unit || !unit->transform() || !bulletCurve) return;
    auto emitter = bulletCurve->Instantiate(unit->transform());
    emitter->place().SetLocalPosition({0, 0, 0});
    auto curve = emitter->GetComponent<BulletCurveBase>();
    if (!curve) return emitter->Destroy();
    curve->isolated = isolated;
    curve->source = curve->target = unit;
    curve->targetPos = unit->transform()->position();
    curve->InitBulletCurve(unit->transform(), unit->transform(), true, 0, true);
    curve->CreateBullet();
}

} // namespace Tessar::Skill
