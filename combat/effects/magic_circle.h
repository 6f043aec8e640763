#pragma once
// Zones on the floor that give buffs, and energy to the hero, to those who stand in them.

#include <vector>

#include "app/data/affix_config.h"
#include "foundation/singleton.h"
#include "units/unit.h"

namespace platform {
class Collider;
}

namespace Tessar {

// On a circle's template, when contacts come from another object than its root.
class MagicCircleDef : public platform::Component {
public:
    platform::Ref<platform::Collider> triggerCollider;
    FIELDS_OF(MagicCircleDef, platform::Component, triggerCollider)
};

class MagicCircle : public Unit {
public:
    static platform::Own<MagicCircle> Create(std::shared_ptr<const MagicCircleConfig> config);
    static platform::Own<MagicCircle> Create(int magicCircleId); // null, and logged, when there is none

    std::shared_ptr<const MagicCircleConfig> cfgData;
    int magicCircleId = 0;
    float lifeTimer = 0; // seconds since it was made

    bool HasTargetType(TargetType type) const; // all of these
    bool NeedCharacterController() const override { return false; }
    using Unit::Init;
    void InitComponents() override;
    void DoUpdate() override;
    void OnRemoved(); // takes the buffs back from those inside

    void TriggerEnter(const std::any&, platform::Ref<platform::Collider> collider);
    void TriggerExit(const std::any&, platform::Ref<platform::Collider> collider);

private:
    struct Inside {
        platform::Ref<platform::Collider> collider;
        float time = 0; // seconds since its last energy
    };
    bool IsTarget(const platform::SceneObject& object) const;

    std::vector<Inside> colliders;
};

class MagicCircleManager : public Singleton<MagicCircleManager> {
public:
    std::vector<platform::Own<MagicCircle>> magicCircles; // in the order of their making

    platform::Ref<MagicCircle> AddMagicCircle(int magicCircleId); // null when there is none
    platform::Ref<MagicCircle> AddMagicCircle(std::shared_ptr<const MagicCircleConfig> cfg);
    void RemoveMagicCircle(platform::Ref<MagicCircle> circle);
    void ClearAll();
    void DoUpdate(); // circles may remove themselves meanwhile

private:
    platform::Ref<MagicCircle> Add(platform::Own<MagicCircle> circle);
};

struct MagicCircleHelper {
    // On the ground below the position.
    static platform::Ref<MagicCircle> CreateMagicCircle(int magicCircleId, platform::Vector3 position);
    static platform::Ref<MagicCircle> CreateMagicCircle(std::shared_ptr<const MagicCircleConfig> cfg,
                                                        platform::Vector3 position);
};

} // namespace Tessar
