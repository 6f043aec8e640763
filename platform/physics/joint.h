#pragma once

#include "platform/physics/rigid_body.h"

namespace platform {

// Holds the RigidBody of its object to another one while both are loose, like a bone of a ragdoll to the next. The two
// don't collide with each other.
class Joint : public Component {
public:
    Ref<RigidBody> other;
    Vector3 anchor{0}; // where they meet, in the frame of this object
    float swing = 40;  // degrees by which it may bend away from its first pose, to every side
    float twist = 20;  // and turn about its own length

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(Joint, Component, other, anchor, swing, twist)
};

} // namespace platform
