#pragma once

#include "platform/core/math.h"

namespace Tessar::utils {

struct PositionUtil {
    // Up to 2 units away along x and along z. In a dungeon it stays in the room.
    static platform::Vector3 GetRandomNearPos(platform::Vector3 target);
};

} // namespace Tessar::utils
