#pragma once

#include "platform/core/math.h"

namespace platform::physics {

// Where a collider is in the world: a turned box whose surface stands off by a radius.
// Spheres are a point with a radius, capsules a line along y with a radius, boxes have none.
struct Shape {
    Vector3 center{0};
    Quaternion rotation{};
    Vector3 half{0}; // half the box's size along its own axes
    float radius = 0;
};

struct Bounds {
    Vector3 min{0}, max{0};
    bool Meet(const Bounds& o) const {
        return min.x <= o.max.x && max.x >= o.min.x && min.z <= o.max.z && max.z >= o.min.z && min.y <= o.max.y &&
               max.y >= o.min.y;
    }
};

Bounds BoundsOf(const Shape& shape);
bool Overlap(const Shape& a, const Shape& b); // touching counts

} // namespace platform::physics
