#include "enemies/trap_helper.h"

#include "enemies/trap.h"
#include "foundation/debugger.h"

namespace Tessar {

// There are no traps to put anywhere yet.
platform::Ref<Trap> TrapHelper::CreateTrap(int trapId, platform::Vector3) {
    utils::Debugger::LogWarning("no template of trap {0}", trapId);
    return nullptr;
}

} // namespace Tessar
