#pragma once

#include "platform/physics/shape.h"
#include "platform/scene/transform.h"

namespace platform {

class RigidBody;

// A shape that is felt in the world: a solid, or a trigger volume that only notices. It moves, turns and scales with
// its object, and is there while it is switched on and its object is active. An object may have several.
//
// Contacts come from colliders on the layers that move (see platform/scene/layers.h): solids there meet all triggers,
// triggers there, like bullets, meet solids and each other. Components on either object are told, see Component.
class Collider : public Component, private PoseWatcher {
public:
    bool isTrigger = false;
    void SetTrigger(bool on);

    Ref<RigidBody> Body() const; // the one on its object or the nearest parent that has one, or null
    virtual physics::Shape WorldShape() const = 0;

    int Slot() const { return slot_; } // in the physics world, -1 while it isn't there

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(Collider, Component, isTrigger)

protected:
    void Changed(); // after a change of its size

private:
    void OnPoseChange() override { Changed(); }
    int slot_ = -1;
};

struct SphereCollider : Collider {
    Vector3 center{0};
    float radius = 0.5f; // grows with the object's largest scale
    void SetCenter(Vector3 value) { center = value, Changed(); }
    void SetRadius(float value) { radius = value, Changed(); }

    physics::Shape WorldShape() const override;
    FIELDS_OF(SphereCollider, Collider, center, radius)
};

enum class Axis { X, Y, Z };
ENUM_NAMES(Axis, X, Y, Z)

struct CapsuleCollider : Collider {
    Vector3 center{0};
    float radius = 0.5f;
    float height = 2;         // with both round ends
    Axis direction = Axis::Y; // along which it is long
    void SetCenter(Vector3 value) { center = value, Changed(); }
    void SetRadius(float value) { radius = value, Changed(); }
    void SetDirection(Axis value) { direction = value, Changed(); }

    physics::Shape WorldShape() const override;
    FIELDS_OF(CapsuleCollider, Collider, center, radius, height, direction)
};

struct BoxCollider : Collider {
    Vector3 center{0}; // in the object's own, turned frame, as is the size
    Vector3 size{1};
    void SetCenter(Vector3 value) { center = value, Changed(); }
    void SetSize(Vector3 value) { size = value, Changed(); }

    physics::Shape WorldShape() const override;
    FIELDS_OF(BoxCollider, Collider, center, size)
};

} // namespace platform
