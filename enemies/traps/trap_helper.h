#pragma once

#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace Tessar {

class Trap;

struct TrapHelper {
    // On the ground below the position. Null when there are too many of that id.
    static platform::Ref<Trap> CreateTrap(int trapId, platform::Vector3 position);
};

} // namespace Tessar
