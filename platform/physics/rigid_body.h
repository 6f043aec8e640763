#pragma once

#include <memory>

#include "platform/scene/transform.h"

namespace platform {

namespace physics {
struct LooseBody;
}

// Lets physics move an object, with the solid colliders on it and below it, whenever it isn't kinematic: it falls, is
// pushed, and stops at solids on the layers that block its own. A kinematic one stays where the game puts it.
class RigidBody : public Component, private PoseWatcher {
public:
    RigidBody();
    ~RigidBody() override;

    float mass = 1; // kg, as it is when the body becomes loose
    bool isKinematic = false;
    bool useGravity = true;
    void SetKinematic(bool on);
    void SetGravity(bool on);

    void SetVelocity(Vector3 velocity);
    // No effect on a kinematic body. A force works during the next physics step, an impulse at once.
    void AddForce(Vector3 force);
    void AddForceAt(Vector3 force, Vector3 point);
    void AddImpulseAt(Vector3 impulse, Vector3 point);

    void OnEnable() override;
    void OnDisable() override;
    FIELDS_OF(RigidBody, Component, mass, isKinematic, useGravity)

    physics::LooseBody* Loose() const { return loose_.get(); } // for the physics world; null while kinematic

private:
    void OnPoseChange() override;
    std::unique_ptr<physics::LooseBody> loose_; // only while physics moves it
};

} // namespace platform
