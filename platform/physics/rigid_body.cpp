/*
 * Creates a LooseBody when the component is enabled and not kinematic, and destroys it on disable
 * or on becoming kinematic. Calls for velocity, force and impulse go to that body and do nothing
 * without one. Pose changes are marked on it, so that its next Refresh follows them.
 */
#include "platform/physics/rigid_body.h"

#include "platform/physics/loose_bodies.h"
#include "platform/scene/object.h"

namespace platform {

using physics::FromBullet, physics::ToBullet;

// LooseBody is complete here, which the unique_ptr needs to destroy it.
RigidBody::RigidBody() = default;
RigidBody::~RigidBody() = default;

void RigidBody::OnEnable() {
    gameObject()->place().Watch(*this);
    if (!isKinematic) loose_ = std::make_unique<physics::LooseBody>(*this);
}

void RigidBody::OnDisable() {
    gameObject()->place().Unwatch(*this);
    loose_.reset();
}

void RigidBody::OnPoseChange() {
    if (loose_) loose_->placed = true;
}

void RigidBody::SetKinematic(bool on) {
    isKinematic = on;
    if (on) loose_.reset();
    else if (!loose_ && ActiveAndEnabled()) loose_ = std::make_unique<physics::LooseBody>(*this);
}

void RigidBody::SetGravity(bool on) {
    useGravity = on;
    if (loose_) loose_->ApplyGravity();
}

void RigidBody::SetVelocity(Vector3 velocity) {
    if (!loose_) return;
    loose_->body.activate();
    loose_->body.setLinearVelocity(ToBullet(velocity));
}

void RigidBody::AddForce(Vector3 force) {
    if (!loose_) return;
    loose_->body.activate();
    loose_->body.applyCentralForce(ToBullet(force));
}

void RigidBody::AddForceAt(Vector3 force, Vector3 point) {
    if (!loose_) return;
    // The lever arm below needs the centre of mass of the present pose.
    loose_->Refresh();
    loose_->body.activate();
    loose_->body.applyForce(ToBullet(force), ToBullet(point) - loose_->body.getCenterOfMassPosition());
}

void RigidBody::AddImpulseAt(Vector3 impulse, Vector3 point) {
    if (!loose_) return;
    loose_->Refresh();
    loose_->body.activate();
    // Point (2, 1, 0) with the centre at (0, 1, 0) gives the arm (2, 0, 0).
    loose_->body.applyImpulse(ToBullet(impulse), ToBullet(point) - loose_->body.getCenterOfMassPosition());
}

} // namespace platform

RECORD(platform::RigidBody)
