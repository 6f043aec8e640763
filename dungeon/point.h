#pragma once

#include "platform/core/fields.h"

namespace Tessar {

// Up is +y on the grid and +z in the world.
enum class Direction { None, Up, Right, Down, Left };
ENUM_NAMES(Direction, None, Up, Right, Down, Left)

// A cell of a dungeon layer.
struct Point {
    int x = 0, y = 0;
    bool operator==(const Point&) const = default;
};

} // namespace Tessar
