/*
 * Owns the placed traps and counts them by id, while Zones does the removal and the walk of each
 * frame.
 */
#include "enemies/traps/trap_manager.h"

#include <algorithm>

#include "combat/effects/zones.h"
#include "enemies/traps/trap.h"

namespace Tessar {

using platform::Ref;

TrapManager::TrapManager() = default;
TrapManager::~TrapManager() = default;

Ref<Trap> TrapManager::AddTrap(Ref<TrapDef> def) {
    traps.push_back(Trap::Create(def));
    return traps.back().get();
}

void TrapManager::RemoveTrap(Ref<Trap> trap) { Zones::Remove(traps, trap); }

int TrapManager::GetTrapCountById(int id) const {
    return static_cast<int>(std::ranges::count_if(traps, [&](auto& trap) { return trap->GetTrapId() == id; }));
}

void TrapManager::DoUpdate() { Zones::Update(traps); }

// Starts over from the front each time, as RemoveTrap changes the list; it ends because every call
// takes one trap out.
void TrapManager::ClearAll() {
    while (!traps.empty()) RemoveTrap(traps.front().get());
}

} // namespace Tessar
