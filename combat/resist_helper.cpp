/*
 * Finds out how much of an attack gets through to a unit that is immune to some elements. An
 * element is first turned into the buff that grants immunity to it, and that buff is then looked
 * up on the target. The yes-or-no question and the sum over a whole hit share this mapping, so
 * they agree on what resists what.
 */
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
    case DamageAttr::None: break;
    }
    return BuffType::ST_ResistNone;
}

} // namespace

bool ResistHelper::CanDamageForSingleAttr(const Unit& unit, DamageAttr attr) {
    return !unit.buffMgr->HasBuffType(ResistanceTo(attr));
}

// A null configuration counts as one that doesn't poison.
bool ResistHelper::IsPositionBuff(const BuffGroupConfig* cfg) {
    return cfg && Buff::BuffExtension::GetBuffByType(*cfg, BuffType::ST_PoisonAmplifyDamage);
}

bool ResistHelper::IsBuffResist(const Unit& unit, const BuffGroupConfig* cfg) {
    return IsPositionBuff(cfg) && unit.buffMgr->HasBuffType(BuffType::ST_ResistPoison);
}

ResistHelper::Resisted ResistHelper::ResistDamageValue(Damage& damage, const Buff::BuffMgr& buffMgr) {
    damage.CalcDamageResult();
    Resisted result;
    for (auto attr : {DamageAttr::None, DamageAttr::Fire, DamageAttr::Ice, DamageAttr::Poison, DamageAttr::Lightning}) {
        int force = damage.DamageOf(attr);
        // With fire 10, ice 5 and a target that resists ice, the result is 10 in the colour of
        // fire.
        if (force <= 0 || buffMgr.HasBuffType(ResistanceTo(attr))) continue;
        result.dmgValue += force;
        result.color = Damage::ColorOf(attr);
    }
    return result;
}

} // namespace Tessar::Battle
