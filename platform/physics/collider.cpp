/*
 * Keeps a collider's slot in the physics world in step with its component and turns its fields
 * into a world shape. Enabling takes the slot and starts watching the pose; from then on a change
 * of pose or size only marks the slot, until disabling gives it up.
 */
#include "platform/physics/collider.h"

#include <algorithm>

#include "platform/physics/rigid_body.h"
#include "platform/physics/world.h"
#include "platform/scene/object.h"

namespace platform {

void Collider::OnEnable() {
    slot_ = physics::Add(*this);
    gameObject()->place().Watch(*this);
}

void Collider::OnDisable() {
    gameObject()->place().Unwatch(*this);
    physics::Remove(slot_);
    slot_ = -1;
}

void Collider::Changed() {
    // Setters may be called while the collider is off, when there is no slot to mark.
    if (slot_ >= 0) physics::MarkChanged(slot_);
}

void Collider::SetTrigger(bool on) {
    isTrigger = on;
    Changed();
}

Ref<RigidBody> Collider::Body() const {
    for (auto at = transform(); at; at = at->parent())
        if (auto body = at->gameObject()->GetComponent<RigidBody>()) return body;
    return nullptr;
}

physics::Shape SphereCollider::WorldShape() const {
    auto& place = gameObject()->place();
    Vector3 scale = glm::abs(place.lossyScale());
    return {place.TransformPoint(center), place.rotation(), {}, radius * std::max({scale.x, scale.y, scale.z})};
}

physics::Shape CapsuleCollider::WorldShape() const {
    auto& place = gameObject()->place();
    Vector3 scale = glm::abs(place.lossyScale());
    int along = static_cast<int>(direction);
    float wide = radius * std::max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
    // Half the length between the round ends. Height 2, radius 0.5 and a scale of 3 along the axis
    // give 3 - 0.5 = 2.5; a capsule shorter than its two ends becomes a sphere.
    float straight = std::max(0.f, height * scale[along] / 2 - wide);
    // The shape is long along its own Y, so for X and Z it is laid down before the object's
    // rotation applies.
    static const Quaternion lying[] = {AngleAxis(-90, Forward), Quaternion(), AngleAxis(90, Right)};
    return {place.TransformPoint(center), place.rotation() * lying[along], {0, straight, 0}, wide};
}

physics::Shape BoxCollider::WorldShape() const {
    auto& place = gameObject()->place();
    return {place.TransformPoint(center), place.rotation(), glm::abs(size * place.lossyScale()) / 2.f, 0};
}

} // namespace platform

RECORD(platform::Collider)
RECORD(platform::SphereCollider)
RECORD(platform::CapsuleCollider)
RECORD(platform::BoxCollider)
