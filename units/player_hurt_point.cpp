/*
 * Turns an angle in degrees into a ground offset of length 1: 0 gives (0, -1), 90 gives (1, 0).
 */
#include "units/player_hurt_point.h"

#include <cmath>

#include "platform/core/math.h"

namespace Tessar {

PlayerHurtPoint::PlayerHurtPoint(int index, float angel) : index(index), angel(angel) {
    float radians = angel * platform::Pi / 180;
    xOffset = std::sin(radians);
    zOffset = -std::cos(radians);
}

} // namespace Tessar
