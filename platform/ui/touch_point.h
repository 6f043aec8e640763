#pragma once

#include <optional>

#include "platform/scene/transform.h"

namespace platform::ui {

// A widget's middle on the screen, in pixels; nothing when it isn't there to be seen.
std::optional<Vector2> MiddleOf(Ref<Transform> widget);
// The same, when a finger there would meet it or a part of it, and nothing in front.
std::optional<Vector2> TouchPoint(Ref<Transform> widget);

} // namespace platform::ui
