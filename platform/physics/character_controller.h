#pragma once

#include "platform/core/delegate.h"
#include "platform/physics/collider.h"

namespace platform {

// What a moving controller ran into.
struct ControllerHit {
    Ref<Collider> collider;
    Vector3 point{0};
    Vector3 normal{0}; // out of the collider
};

// Moves its object as an upright capsule that slides along solids and climbs low steps. It has no gravity and makes no
// contacts: what a unit is met by is the collider on its object. While off it doesn't move.
class CharacterController : public Component {
public:
    float radius = 0.5f;
    float height = 2;             // with both round ends
    Vector3 center{0};            // in the object's frame
    float skin = 0.02f;           // distance kept from solids inside the capsule, for safe sliding
    float stepOffset = 0.3f;      // climbs steps up to this height
    float slopeLimit = 45;        // degrees; nothing steeper is climbed
    bool detectCollisions = true; // it is in the way of other controllers

    void Move(Vector3 offset);
    void Ignore(Ref<Collider> collider, bool ignore = true); // walks through this one

    // Told of every solid that a move ran into, once each, before Move returns.
    Delegate<void(const ControllerHit&)> onHit;

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(CharacterController, Component, radius, height, center, skin, stepOffset, slopeLimit, detectCollisions)

private:
    friend class ControllerMove;
    std::vector<Ref<Collider>> ignored_;
};

} // namespace platform
