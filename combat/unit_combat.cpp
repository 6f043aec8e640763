// The unit's side of a fight.

#include "app/data/weapon_data.h"
#include "combat/effects/affix.h"
#include "combat/effects/buff_factory.h"
#include "combat/params.h"
#include "combat/property.h"
#include "combat/skills/affix_skill_ctrl.h"
#include "combat/skills/skill.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "platform/physics/character_controller.h"
#include "units/player.h"

namespace Tessar {

using Battle::DamageAttr;
using Buff::BuffType;

namespace {

// Ties a damage attribute to the buff types for its attack and its crit. DamageProperty looks up
// running buffs through it and CalcAffixBuff configured ones; an attribute without a row here gets
// neither.
struct ElementBuffs {
    DamageAttr attr;
    BuffType atk, crit;
};
constexpr ElementBuffs elements[] = {
    {DamageAttr::None, BuffType::ST_AtkNone, BuffType::ST_CritNone},
    {DamageAttr::Fire, BuffType::ST_AtkFire, BuffType::ST_CritFire},
    {DamageAttr::Ice, BuffType::ST_AtkIce, BuffType::ST_CritIce},
    {DamageAttr::Poison, BuffType::ST_AtkPoison, BuffType::ST_CritPoison},
    {DamageAttr::Lightning, BuffType::ST_AtkLightning, BuffType::ST_CritLightning},
};

// The hero's weapon in hand with its stats; null for others, and without a weapon.
platform::Ref<WeaponBase> WeaponOf(const Unit& unit, Property::WeaponProperty& stats) {
    // The two results are independent: the weapon comes from the controller, the stats from the
    // property manager. If that is no PlayerPropertyMgr or holds no weapon stats, the caller's
    // stats stay as they came.
    auto* hero = dynamic_cast<const Player*>(&unit);
    auto weapon = hero && hero->WeaponCtrl ? hero->WeaponCtrl->GetCurWeapon() : nullptr;
    if (auto* mgr = dynamic_cast<Property::PlayerPropertyMgr*>(unit.propertyMgr.get()); mgr && mgr->WeaponProperty)
        stats = *mgr->WeaponProperty;
    return weapon;
}

} // namespace

void Unit::AddBuffGroup(platform::Own<Buff::BuffGroup> buffGroup) {
    // The owner has to be set first: after the move, the pointer no longer leads to the group.
    buffGroup->Owner = this;
    buffMgr->AddBuffGroup(std::move(buffGroup));
}

void Unit::RemoveBuffGroup(platform::Ref<Buff::BuffGroup> buffGroup) {
    buffMgr->RemoveBuffGroup(buffGroup); // and with that it is gone
}

// Takes only the x scale, so it counts on units scaled evenly, and multiplies it by the
// controller's radius: scale 2 and radius 0.5 give 1. Without a scene object it is 1.
float Unit::GetUnitScale() const {
    if (!gameObject()) return 1;
    float scale = transform()->localScale().x;
    auto mover = GetComponent<platform::CharacterController>();
    return mover ? scale * mover->radius : scale;
}

// ---- offence

Battle::DamageProperty Unit::DamageProperty() const {
    // Keeps the unit's own attack apart from the weapon's: with 5 of its own and 20 on a fire
    // weapon, None gets 5 and Fire 20 before buffs.
    Battle::DamageProperty sum;
    auto& stats = propertyMgr->UnitProperty;
    sum.atk_none = stats.atk;
    sum.crit_none = stats.critRate;
    sum.crit_atk_none = stats.critAtkRate;
    Property::WeaponProperty weaponStats;
    if (auto weapon = WeaponOf(*this, weaponStats)) {
        auto attr = weapon->GetWeaponData()->damageAttr;
        sum.AddAtk(attr, weaponStats.atk, false);
        sum.AddCrit(attr, weaponStats.critRate, weaponStats.critAtkRate);
    }
    for (auto& [attr, atk, crit] : elements) {
        sum.AddAtk(attr, buffMgr->GetIntValueByType(atk, 1, Battle::DamageProperty::BuffIntFormula), true);
        sum.AddAtk(attr, buffMgr->GetIntValueByType(atk, 1, Battle::DamageProperty::DebuffIntFormula), true);
        // Crit buffs carry two percentages, the rate first and the crit attack second: 15 becomes
        // 0.15.
        sum.AddCrit(attr, buffMgr->GetIntValueByType(crit) * 0.01f,
                    buffMgr->GetIntValueByType(crit, 2, Buff::BuffUtil::IntMax) * 0.01f);
    }
    return sum;
}

// Here buffMgr isn't asked; of the buffs, just the permanent ones in the weapon's built-in affixes
// count. Own and weapon attack share the weapon's attribute, so 5 and 20 make 25 Fire, unlike in
// DamageProperty.
Battle::DamageProperty Unit::NatureDamageProperty() const {
    Battle::DamageProperty sum;
    auto& stats = propertyMgr->UnitProperty;
    Property::WeaponProperty weaponStats;
    auto weapon = WeaponOf(*this, weaponStats);
    auto attr = weapon ? weapon->GetWeaponData()->damageAttr : DamageAttr::None;
    sum.AddAtk(attr, weaponStats.atk + stats.atk, false);
    sum.AddCrit(attr, weaponStats.critRate, weaponStats.critAtkRate);
    sum.AddCrit(attr, stats.critRate, stats.critAtkRate);
    if (weapon)
        for (auto* affix : {weapon->NatureAffix.get(), weapon->NatureAffix2.get()})
            if (affix && affix->config) sum = CalcAffixBuff(sum, affix->config->buffs);
    return sum;
}

Battle::DamageProperty Unit::CalcAffixBuff(Battle::DamageProperty atk,
                                           const std::vector<platform::AssetRef<BuffGroupConfig>>& buffs) {
    for (auto& group : buffs) {
        // Groups that run out aren't part of the weapon's nature; an empty asset reference is
        // passed over, too.
        if (!group || group->timeType != Buff::BuffTimeType::Permanent) continue;
        for (auto& buff : group->buffs)
            for (auto& element : elements) {
                if (buff.type == element.atk)
                    atk.AddAtk(element.attr, ParamInt(buff.params_value, 0, buff.type), false);
                if (buff.type == element.crit)
                    atk.AddCrit(element.attr, ParamInt(buff.params_value, 0, buff.type) * 0.01f,
                                ParamInt(buff.params_value, 1, buff.type) * 0.01f);
            }
    }
    return atk;
}

// ---- triggered skills

void Unit::TriggerSkill(TriggerSkillType type, const SkillMoment& moment) {
    // Collected beforehand, because releasing a skill may change Skills while it is being walked.
    // The references turn null for skills that go in the meantime.
    std::vector<platform::Ref<Skill::Skill>> due;
    for (auto& skill : Skills)
        if (skill->skillCfg->TriggerSkillType == type) due.emplace_back(skill.get());
    bool cooldownBegan = false;
    for (auto& skill : due) {
        if (!skill) continue; // an earlier one took it away
        auto& config = *skill->skillCfg;
        if (Type == TYPE_HERO && config.skillCD > 0) {
            // Cooldowns go by configuration id, so skills with the same id share one. Skills of
            // other units, or with skillCD 0, skip this check.
            if (!AffixSkillCtrl->CanUseSkill(config.id, config.skillCD)) {
                utils::Debugger::LogWarning("词缀技能{0}CD中", config.id);
                continue;
            }
            // Started before the release, so a skill that throws has used up its cooldown as well.
            AffixSkillCtrl->UseSkill(config.id);
            cooldownBegan = true;
        }
        // One failing skill is logged and the rest still get their turn.
        try {
            skill->ReleaseAt(moment);
        } catch (const std::exception& e) {
            utils::Debugger::LogException(fmt::format("{}组件使用过程中发生错误", config.id), e);
        }
    }
    if (!cooldownBegan) return;
    if (auto* hero = dynamic_cast<Player*>(this); hero && hero->WeaponCtrl) hero->WeaponCtrl->SetMainUIPartsInfo();
}

void Unit::TriggerSkill(int skillId, const SkillMoment& moment) {
    // A one-off: it isn't entered into Skills and no cooldown is checked. Source and level are set
    // before OnStart, so that it can rely on them.
    auto skill = Skill::SkillFactory::CreateSkill(skillId);
    if (!skill) return;
    skill->source = this;
    skill->level = 1;
    skill->OnStart();
    skill->ReleaseAt(moment);
}

} // namespace Tessar
