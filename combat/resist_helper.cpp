#include "combat/resist_helper.h"

#include "app/data/affix_config.h"
#include "combat/effects/buff_factory.h"
#include "units/unit.h"

namespace Tessar::Battle {

using Buff::BuffType;

namespace {

BuffType ResistanceTo(DamageAttr attr) {
    switch (attr) {
    case DamageAttr::Fire: return BuffType::ST_ResistFire;
    case DamageAttr::Ice: return BuffType::ST_ResistIce;
    case DamageAttr::Poison: return BuffType::ST_ResistPoison;
    case DamageAttr::Lightning: return BuffType::ST_ResistLightning;
    default: return BuffType::ST_ResistNone;
    }
}

} // namespace

bool ResistHelper::CanDamageForSingleAttr(const Unit& unit, DamageAttr attr) {
    return !unit.buffMgr->HasBuffType(ResistanceTo(attr));
}

bool ResistHelper::IsPositionBuff(const BuffGroupConfig* cfg) {
    return cfg && Buff::BuffExtension::GetBuffByType(*cfg, BuffType::ST_PoisonAmplifyDamage);
}

bool ResistHelper::IsBuffResist(const Unit& unit, const BuffGroupConfig* cfg) {
    return IsPositionBuff(cfg) && unit.buffMgr->HasBuffType(BuffType::ST_ResistPoison);
}

ResistHelper::Resisted ResistHelper::ResistDamageValue(Damage& damage, const Buff::BuffMgr& buffMgr) {
    damage.CalcDamageResult();
    auto& by = damage.DamageResult;
    auto& offence = damage.DamageProperty;
    struct Element {
        DamageAttr attr;
        int force;
        bool critical;
        float bonus;
        platform::Color color;
    };
    Resisted result;
    for (auto& [attr, force, critical, bonus, color] : {
             Element{DamageAttr::None, by.none.result, damage.is_crit_none, offence.crit_atk_none, {1, 1, 1, 1}},
             Element{DamageAttr::Fire, by.fire.result, damage.is_crit_fire, offence.crit_atk_fire, {1, 0, 0, 1}},
             Element{DamageAttr::Ice, by.ice.result, damage.is_crit_ice, offence.crit_atk_ice, {0, 0, 1, 1}},
             Element{DamageAttr::Poison, by.poison.result, damage.is_crit_poison, offence.crit_atk_poison, {0, 1, 0, 1}},
             Element{DamageAttr::Lightning, by.lightning.result, damage.is_crit_lightning, offence.crit_atk_lightning, {1, 0, 1, 1}},
         }) {
        if (force <= 0 || buffMgr.HasBuffType(ResistanceTo(attr))) continue;
        result.dmgValue += force + (critical ? platform::RoundToInt(force * bonus) : 0);
        result.color = color;
    }
    return result;
}

} // namespace Tessar::Battle
