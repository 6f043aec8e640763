/*
 * Takes back the buffs a zone gave to a unit, matched by the zone as their source.
 */
#include "combat/effects/zones.h"

#include "app/game_context.h"
#include "combat/effects/buff.h"
#include "units/player.h"

namespace Tessar {

void Zones::TakeBuffsBack(const Unit& zone, platform::Ref<platform::Collider> from) {
    // A null collider gives no unit, so nothing happens.
    auto unit = from ? UnitOf(from->gameObject()) : nullptr;
    if (unit && (unit == GameContext::hero || unit->IsAlive())) unit->buffMgr->RemoveBuffBySource(&zone);
}

} // namespace Tessar
