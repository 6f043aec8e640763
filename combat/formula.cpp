/*
 * Sums the levels of the hero's weapon parts, in use and packed, into an attack value for a
 * vehicle.
 */
#include "combat/formula.h"

#include "app/data/affix_config.h"
#include "app/data/carrier_co.h"
#include "app/game_context.h"
#include "combat/property.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "units/carrier.h"
#include "units/player.h"

namespace Tessar::Formula {

int Carrier::CarrierAtk(const Tessar::Carrier::CarrierDate& carrier) {
    int levels = 0;
    auto add = [&](const std::vector<platform::Own<Part>>& parts) {
        for (auto& part : parts)
            if (part) levels += part->CfgData->level;
    };
    auto& hero = *GameContext::hero;
    for (auto& weapon : hero.WeaponCtrl->GetWeaponList())
        if (weapon) add(weapon->InLayParts);
    for (auto& packed : hero.WeaponCtrl->GetPackWeapons())
        if (packed) add(packed->parts);
    // A carrierAtk of 10 with parts of level 2 and 3 gives 10 + 3 * 5 = 25.
    int atk = carrier.OriginCfg->carrierAtk + 3 * levels;
    // Changes the hero's current values as well, so another call adds to them again.
    hero.propertyMgr->UnitProperty.atk += atk;
    return atk;
}

} // namespace Tessar::Formula
