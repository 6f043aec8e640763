#include "enemies/trap_manager.h"

#include "enemies/trap.h"
#include "platform/core/log.h"

namespace Tessar {

TrapManager::TrapManager() = default;
TrapManager::~TrapManager() = default;

void TrapManager::DoUpdate() {
    std::vector<platform::Ref<Trap>> all;
    for (auto& trap : traps) all.push_back(trap.get());
    for (auto& trap : all)
        if (trap) platform::Guarded("trap", [&] { trap->DoUpdate(); });
}

void TrapManager::ClearAll() {
    for (auto& trap : traps)
        if (trap->gameObject()) trap->gameObject()->Destroy();
    traps.clear();
}

} // namespace Tessar
