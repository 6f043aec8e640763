/*
 * Gives a unit the buffs, skills and limits of an affix and takes them away again. The affix names
 * itself as the source of what it hands out, and OnExit finds what to remove by that source.
 * AffixManager owns its affixes, entering each one once it is stored and leaving it once it is off
 * the list. Both config and target have to be set before OnEnter.
 */
#include "combat/effects/affix.h"

#include <algorithm>

#include "app/data/weapon_data.h"
#include "combat/bullets/store_force_curve_bullet.h"
#include "combat/effects/affix_level.h"
#include "combat/effects/buff_factory.h"
#include "combat/params.h"
#include "combat/property.h"
#include "combat/skills/skill.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "units/player.h"

namespace Tessar::Battle::Affix {

namespace {

PropParam ParamOf(const Unit& target) {
    auto* hero = dynamic_cast<const Player*>(&target);
    if (!hero) return {.atkInterval = 1 / target.propertyMgr->UnitProperty.atkSpd};
    auto weapon = hero->WeaponCtrl ? hero->WeaponCtrl->GetCurWeapon() : nullptr;
    if (!weapon) return {};
    auto data = weapon->GetWeaponData();
    float charge = 0;
    if (data->weaponType == WeaponStyle::STORE)
        if (auto curve = platform::RefCast<StoreForceCurveBullet>(weapon->BulletCurve()))
            charge = curve->storeCurveData.storeTime;
    // Charging counts towards the interval: 0.5 seconds with a charge of 1 makes 1.5.
    return {data->attackInterval + charge,
            data->weaponAtk,
            data->critRate,
            data->critAtkRate,
            data->affixFix,
            data->attackEnCost};
}

} // namespace

void Affix::OnEnter() {
    auto cfg = level > 0 ? ConfigForLevel(*config, level, ParamOf(*target)) : config;
    for (auto& group : cfg->buffs) Buff::BuffHelper::AddBuffGroup(group, this, {target});
    for (auto& skillCfg : cfg->skills) {
        auto skill = Skill::SkillFactory::CreateSkill(skillCfg.get());
        if (!skill) continue;
        skill->source = this;
        skill->level = level;
        // The pointer is taken before the move empties `skill`, and stays good when the list
        // grows.
        auto* added = skill.get();
        target->Skills.push_back(std::move(skill));
        added->OnStart();
    }
    for (auto& feature : cfg->features) {
        if (feature.type == AffixFeatureType::HpLimit) {
            int percent = ParamInt(feature.paramsStrings, 0, feature.type);
            // Becomes a flat amount, reckoned from the maximum at this moment: 20 percent of 250
            // gives 50, whatever the maximum does later.
            int hp = platform::RoundToInt(target->propertyMgr->UnitProperty.hpMax * percent * 0.01f);
            Buff::BuffHelper::AddPermanentBuff(Buff::BuffType::ST_HpMax, {std::to_string(hp)}, this, target);
        } else if (feature.type == AffixFeatureType::MvSpdLimit) {
            Buff::BuffHelper::AddPermanentBuff(Buff::BuffType::ST_MvSpdPct, feature.paramsStrings, this, target);
        }
    }
}

void Affix::OnExit() {
    if (!target) {
        utils::Debugger::LogError("词缀target为null");
        return;
    }
    target->buffMgr->RemoveBuffBySource(this);
    // Gathered first, because the loop below erases from target->Skills.
    std::vector<platform::Ref<Skill::Skill>> mine;
    for (auto& skill : target->Skills)
        if (skill->source == this) mine.emplace_back(skill.get());
    for (auto& skill : mine) {
        if (!skill) continue;
        skill->OnRemoved();
        std::erase_if(target->Skills, [&](auto& own) { return skill == own.get(); });
    }
}

void AffixManager::AddAffix(platform::Own<Affix> affix) {
    auto* added = affix.get();
    Affixs.push_back(std::move(affix));
    added->OnEnter();
}

void AffixManager::RemoveAffix(platform::Ref<Affix> affix) {
    auto found = std::ranges::find_if(Affixs, [&](auto& own) { return affix == own.get(); });
    if (found == Affixs.end()) return;
    // Taken out of the list before it is erased, so that the affix lives through OnExit and is
    // destroyed when this method returns.
    auto removed = std::move(*found);
    Affixs.erase(found);
    removed->OnExit();
}

void AffixManager::RemoveBySource(SourceId source) {
    // Otherwise a null source would remove every affix that was given without one.
    if (source == SourceId()) return;
    // RemoveAffix changes the list, so the matches are gathered before the first one goes.
    std::vector<platform::Ref<Affix>> removing;
    for (auto& affix : Affixs)
        if (affix->source == source) removing.emplace_back(affix.get());
    for (auto& affix : removing) RemoveAffix(affix);
}

} // namespace Tessar::Battle::Affix
