#pragma once

#include <vector>

#include "platform/scene/object.h"

namespace platform {
class ParticleSystem;
}

namespace Tessar {

class EffectManager;

// One pooled effect with a number. It is on while it plays.
class EffectObj : public platform::Tracked {
public:
    EffectObj(platform::Ref<EffectManager> owner, int id, platform::Ref<platform::SceneObject> instance); // still off

    int Id;
    bool IsActive = false;
    platform::Ref<EffectManager> owner;
    platform::Ref<platform::SceneObject> gameObject;
    platform::Ref<platform::Transform> transform;

    // Plays it for `despwanDelay` seconds. With a follower it keeps its present offset to it and turns with it.
    void OnSpwan(float despwanDelay, platform::Vector3 position, platform::Ref<platform::Transform> follower);
    void OnUpdate();
    void OnDespwan();

private:
    float despwanTimer = 0, despwanDelay = 0; // seconds
    platform::Ref<platform::Transform> follower;
    platform::Vector3 followOffset{0};
    std::vector<platform::Ref<platform::ParticleSystem>> particles;
};

} // namespace Tessar
