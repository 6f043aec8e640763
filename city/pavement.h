#pragma once

#include <array>

#include "platform/scene/transform.h"

namespace Tessar::OpenCity::Build {

// Trees, lamps, stands and parked cars along the closed sides of a cell of street. `open` tells where the street goes on:
// Up, Down, Left, Right. Different numbers have different things.
void AddPavements(platform::Ref<platform::Transform> road, const std::array<bool, 4>& open, int number);

} // namespace Tessar::OpenCity::Build
