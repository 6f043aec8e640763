#pragma once

#include <vector>

#include "platform/physics/collider.h"

namespace platform {

// Two solids that hit each other, at least one of them a loose body. As one of the two sees it.
struct Collision {
    struct Point {
        Vector3 position{0};
        Vector3 normal{0}; // out of the other one
    };
    Ref<Collider> collider; // the other one
    std::vector<Point> points;
};

} // namespace platform

namespace platform::physics {

// Two solids that hit each other in this step.
struct SolidContact {
    int slotA, slotB;
    std::vector<Collision::Point> points; // normals out of b
};

void TellContacts(std::vector<SolidContact> solids); // those that began, go on and ended with this step
void ResetContacts();

} // namespace platform::physics
