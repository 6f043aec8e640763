#pragma once

#include <vector>

#include "platform/scene/transform.h"

namespace platform {

// A flat ground on which units find their way. It moves with its object, and at the old place there is no way any more.
// Only the object's position counts, not how it is turned or scaled. Where several lie, the one that was switched on
// last comes first.
struct NavigationPlane : Component {
    Vector2 size{32, 32};    // along x and z, around the object; what is larger takes longer to build
    float unitRadius = 0.3f; // the least distance that ways keep from obstacles and from the rim

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(NavigationPlane, Component, size, unitRadius)
};

// An upright box that ways lead around while it is switched on. It moves, turns and scales with its object.
struct NavigationObstacle : Component, private PoseWatcher {
    Vector3 center{0}, size{1}; // in the object's own frame
    void SetCenter(Vector3 value) { center = value, OnPoseChange(); }
    void SetSize(Vector3 value) { size = value, OnPoseChange(); }

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(NavigationObstacle, Component, center, size)

private:
    void OnPoseChange() override;
};

} // namespace platform

namespace platform::navigation {

// The corners of a short way, the start included; none when there is no way. A goal inside an obstacle or cut off by
// them is approached as far as possible. Large units get ways that are wide enough for them.
std::vector<Vector3> FindPath(Vector3 from, Vector3 to, float unitRadius = 0);

} // namespace platform::navigation
