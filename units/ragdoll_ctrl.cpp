/*
 * Switches a unit's limbs between animation and physics. Init collects the rigid bodies on and
 * below the unit except its own, and leaves them kinematic with their colliders off. Enable swaps
 * animator and bodies over, storing each local pose on the way in and putting it back on the way
 * out. AddForce and Place use the same list.
 */
#include "units/ragdoll_ctrl.h"

#include "platform/animation/animator.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigid_body.h"
#include "units/unit.h"

namespace Tessar {

// While the animator moves them, the unit's own capsule is all that others run into.
void RagdollCtrl::SetSolid(const Body& body, bool on) {
    for (auto& collider : body.body->gameObject()->GetComponents<platform::Collider>()) collider->SetEnabled(on);
}

void RagdollCtrl::Remember(Body& body) {
    auto place = body.body->transform();
    body.position = place->localPosition();
    body.eulerAngles = place->localEulerAngles();
    body.scale = place->localScale();
}

void RagdollCtrl::Init() {
    // Lets Init run again without listing a body twice.
    rigidbodies.clear();
    for (auto& body : Owner->gameObject()->GetComponentsInChildren<platform::RigidBody>(true)) {
        if (body->gameObject() == Owner->gameObject()) continue; // the unit's own
        body->SetKinematic(true);
        Remember(rigidbodies.emplace_back(body));
        SetSolid(rigidbodies.back(), false);
    }
}

void RagdollCtrl::Enable(bool enable) {
    // A second switch-on would otherwise overwrite the stored poses with those of limbs that have
    // already fallen.
    if (enable == activeRagdoll) return;
    activeRagdoll = enable;
    if (Owner->Animator) Owner->Animator->SetEnabled(!enable);
    for (auto& part : rigidbodies) {
        if (!part.body) continue;
        SetSolid(part, enable);
        part.body->SetKinematic(!enable);
        if (enable) {
            Remember(part);
        } else {
            auto place = part.body->transform();
            place->SetLocalPosition(part.position);
            place->SetLocalEulerAngles(part.eulerAngles);
            place->SetLocalScale(part.scale);
        }
    }
}

void RagdollCtrl::AddForce(platform::Vector3 force) {
    for (auto& part : rigidbodies)
        if (part.body) part.body->AddForce(force);
}

platform::Vector3 RagdollCtrl::Place() const {
    auto place = Owner->transform()->position();
    if (!activeRagdoll || rigidbodies.empty() || !rigidbodies.front().body) return place;
    auto body = rigidbodies.front().body->transform()->position();
    // Only the height stays the unit's: unit at (0, 1, 0), first body at (3, 0.2, 4) gives (3, 1,
    // 4).
    return {body.x, place.y, body.z};
}

} // namespace Tessar
