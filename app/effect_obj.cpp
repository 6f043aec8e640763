/*
 * Carries one copy of a numbered effect through its uses. The constructor leaves it inactive, and
 * OnSpwan restarts its clock and particles and notes how far it is from its follower. OnUpdate
 * then counts time and tracks the follower until OnDespwan clears IsActive, by which EffectManager
 * knows that the copy is free.
 */
#include "app/effect_obj.h"

#include "app/effect_manager.h"
#include "platform/core/time.h"
#include "platform/particles/particle_system.h"

namespace Tessar {

EffectObj::EffectObj(platform::Ref<EffectManager> owner, int id, platform::Ref<platform::SceneObject> instance)
    : Id(id), owner(owner), gameObject(instance), transform(instance->transform()),
      particles(instance->GetComponentsInChildren<platform::ParticleSystem>(true)) {
    gameObject->SetActive(false);
}

void EffectObj::OnSpwan(float delay, platform::Vector3 position, platform::Ref<platform::Transform> newFollower) {
    despwanDelay = delay;
    despwanTimer = 0;
    gameObject->SetActive(true);
    IsActive = true;
    transform->SetPosition(position);
    for (auto& system : particles) system->Play();
    follower = newFollower;
    followOffset = {};
    if (!follower) return;
    transform->SetForward(follower->forward());
    // An offset in world space that doesn't turn with the follower: spawned at (3,0,0) for one at
    // (1,0,0), the effect stays (2,0,0) away whichever way that one faces.
    followOffset = transform->position() - follower->position();
}

void EffectObj::OnUpdate() {
    despwanTimer += platform::time::Delta();
    // With a delay of 0 the effect still lasts until its first update.
    if (despwanTimer >= despwanDelay) return OnDespwan();
    if (!follower) return; // without it, or when it is gone, the effect stays where it is
    transform->SetPosition(follower->position() + followOffset);
    transform->SetForward(follower->forward());
}

void EffectObj::OnDespwan() {
    IsActive = false;
    gameObject->SetActive(false);
}

} // namespace Tessar
