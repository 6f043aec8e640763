/*
 * Holds the traps through owning pointers and hands out references to them. The frame update and
 * the clearing both go through RemoveTrap, so OnRemoved runs for each trap before its object is
 * destroyed.
 */
#include "enemies/trap_manager.h"

#include <algorithm>

#include "enemies/trap.h"
#include "platform/core/log.h"

namespace Tessar {

using platform::Ref;

TrapManager::TrapManager() = default;
TrapManager::~TrapManager() = default;

Ref<Trap> TrapManager::AddTrap(Ref<TrapDef> def) {
    traps.push_back(Trap::Create(def));
    return traps.back().get();
}

void TrapManager::RemoveTrap(Ref<Trap> trap) {
    auto found = std::ranges::find_if(traps, [&](auto& own) { return trap == own.get(); });
    if (found == traps.end()) return;
    // Moved out of the list before OnRemoved runs, so that code called from there no longer finds
    // this trap; it lives until this local goes out of scope.
    auto removed = std::move(*found);
    traps.erase(found);
    removed->OnRemoved();
    if (removed->gameObject()) removed->gameObject()->Destroy();
}

int TrapManager::GetTrapCountById(int id) const {
    return static_cast<int>(std::ranges::count_if(traps, [&](auto& trap) { return trap->GetTrapId() == id; }));
}

void TrapManager::DoUpdate() {
    // A list of references is walked instead of the owners, since an update may remove traps and
    // shift them; a reference to one already gone is null and gets skipped.
    std::vector<Ref<Trap>> updatingTraps;
    for (auto& trap : traps) updatingTraps.emplace_back(trap.get());
    for (auto& trap : updatingTraps) {
        if (!trap) continue;
        if (!trap->gameObject()) RemoveTrap(trap); // it went with its room
        else platform::Guarded("trap", [&] { trap->DoUpdate(); });
    }
}

void TrapManager::ClearAll() {
    while (!traps.empty()) RemoveTrap(traps.front().get());
}

} // namespace Tessar
