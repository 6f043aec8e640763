#include "dungeon/position_util.h"

#include <algorithm>

#include "app/venue.h"
#include "platform/core/random.h"

namespace Tessar::utils {

platform::Vector3 PositionUtil::GetRandomNearPos(platform::Vector3 target) {
    target.x += platform::random::Range(-2.0f, 2.0f);
    target.z += platform::random::Range(-2.0f, 2.0f);
    return Venue::Here().KeepInside(target);
}

} // namespace Tessar::utils
