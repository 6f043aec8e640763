#pragma once

#include <optional>

#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace platform {
class Transform;
}

namespace Tessar {

// Where a point of the world shows, as seen from the pivot of a part of the screen; for one behind the camera a place
// far outside, in its direction. Nothing while no camera shows the world: then `error` is logged, with the point in
// place of its "{0}".
std::optional<platform::Vector2> PlaceOnScreen(platform::Ref<platform::Transform> area, platform::Vector3 world,
                                               const char* error);

} // namespace Tessar
