/*
 * Swaps a whole prop for its loose pieces. HideWhole switches off the prop's own components,
 * Explode activates the pieces and pushes them apart, and Freeze makes them kinematic again.
 */
#include "platform/physics/fractured_object.h"

#include "platform/navigation/navigation.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigid_body.h"
#include "platform/render/renderer.h"
#include "platform/scene/object.h"

namespace platform {

Ref<FracturedObject> FracturedObject::Of(const SceneObject& prop) {
    return prop.GetComponentInChildren<FracturedObject>(true);
}

void FracturedObject::HideWhole(const SceneObject& prop) {
    // Components go off one by one, because deactivating the prop itself would take the pieces
    // below it along.
    for (auto& collider : prop.GetComponents<Collider>()) collider->SetEnabled(false);
    for (auto& renderer : prop.GetComponents<MeshRenderer>()) renderer->SetEnabled(false);
    for (auto& obstacle : prop.GetComponents<NavigationObstacle>()) obstacle->SetEnabled(false);
}

std::vector<Ref<RigidBody>> FracturedObject::Chunks() const {
    return gameObject()->GetComponentsInChildren<RigidBody>(true);
}

void FracturedObject::Explode(Vector3 point, float force) {
    if (exploded_) return;
    exploded_ = true;
    gameObject()->SetActive(true);
    for (auto& chunk : Chunks()) {
        auto place = chunk->transform()->position();
        // A chunk exactly at the point has no direction to normalize, so it flies up.
        auto away = place == point ? Up : Normalize(place - point);
        // Must come before the impulse, which doesn't move a kinematic body.
        chunk->SetKinematic(false);
        // Distance doesn't weaken it: with force 5, chunks 1 and 3 units away both get 5.
        chunk->AddImpulseAt(away * force, place);
    }
}

void FracturedObject::Freeze() {
    for (auto& chunk : Chunks()) {
        for (auto& collider : chunk->gameObject()->GetComponents<Collider>()) collider->SetEnabled(false);
        chunk->SetKinematic(true);
    }
}

} // namespace platform

RECORD(platform::FracturedObject)
