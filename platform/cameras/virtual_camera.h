#pragma once
// Virtual cameras stand in the scene as proposals; the main camera shows the one that matters most.

#include "platform/scene/transform.h"

namespace platform {

// A place to look from. Of all active ones the highest priority is live; among equals the one activated last.
struct VirtualCamera : Component {
    int priority = 0;
    float fieldOfView = 30;           // vertical, degrees
    Ref<Transform> follow;            // what it moves with; without it stays where it is, or moves with its parent
    Ref<Transform> lookAt;            // what it turns towards; without it keeps its rotation
    Vector3 followOffset{0, 19, -13}; // from `follow` to the camera, along the world's axes
    float damping = 0.4f;             // seconds until it has nearly caught up; 0 follows at once
    float blendTime = -1;             // seconds in which the picture changes to this one; negative: the driver's

    void OnEnable() override;
    void OnDisable() override;

    FIELDS_OF(VirtualCamera, Component, priority, fieldOfView, follow, lookAt, followOffset, damping, blendTime)

private:
    friend class CameraDriver;
    void Move(float seconds, bool atOnce);
};

} // namespace platform
