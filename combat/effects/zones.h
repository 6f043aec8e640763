#pragma once
// What traps and magic circles share: both lie on the floor and act on the units inside.

#include <algorithm>
#include <vector>

#include "enemies/enemy_types.h"
#include "foundation/engine_wrappers.h"
#include "platform/core/log.h"
#include "platform/physics/collider.h"
#include "units/unit.h"

namespace Tessar::Zones {

inline bool HasAll(TargetType types, TargetType wanted) {
    return (static_cast<int>(types) & static_cast<int>(wanted)) == static_cast<int>(wanted);
}

// The buffs that the zone gave. The dead keep theirs, except the hero.
void TakeBuffsBack(const Unit& zone, platform::Ref<platform::Collider> from);

// Tells the zone who enters and leaves `trigger`, or its own object when that is null.
template <class Zone> void Watch(Zone& zone, platform::Ref<platform::Collider> trigger) {
    auto touched = trigger ? trigger->gameObject() : zone.gameObject();
    auto relay = touched->template AddComponent<EngineNative::TriggerWrapper>();
    relay->TriggerEnterAction = {&zone, &Zone::TriggerEnter};
    relay->TriggerExitAction = {&zone, &Zone::TriggerExit};
}

// With its object.
template <class Zone> void Remove(std::vector<platform::Own<Zone>>& zones, platform::Ref<Zone> zone) {
    auto found = std::ranges::find_if(zones, [&](auto& own) { return zone == own.get(); });
    if (found == zones.end()) return;
    auto removed = std::move(*found);
    zones.erase(found);
    removed->OnRemoved();
    if (removed->gameObject()) removed->gameObject()->Destroy();
}

// Zones may come and go meanwhile.
template <class Zone> void Update(std::vector<platform::Own<Zone>>& zones) {
    std::vector<platform::Ref<Zone>> updating;
    for (auto& zone : zones) updating.emplace_back(zone.get());
    for (auto& zone : updating) {
        if (!zone) continue;
        if (!zone->gameObject()) Remove(zones, zone); // it went with its room
        else platform::Guarded("zone", [&] { zone->DoUpdate(); });
    }
}

} // namespace Tessar::Zones
