#pragma once
// Places on the floor that hurt who steps on them.

#include "app/data/trap_config.h"
#include "units/unit.h"

namespace platform {
class Collider;
}

namespace Tessar {

// On every trap's object.
class TrapDef : public platform::Component {
public:
    int trapId = 0;
    platform::Ref<platform::Collider> triggerCollider; // whose contacts count; null for those of the object itself
    FIELDS_OF(TrapDef, platform::Component, trapId, triggerCollider)
};

// TrapManager owns them. One without configuration does nothing.
class Trap : public Unit {
public:
    static platform::Own<Trap> Create(platform::Ref<TrapDef> def);

    platform::Ref<TrapDef> scriptDef;
    std::shared_ptr<TrapConfig> cfgData; // its own, so that it may be changed
    float lifeTimer = 0;                 // seconds since it was made

    int GetTrapId() const { return scriptDef ? scriptDef->trapId : 0; }
    bool IsActive() const { return lifeTimer >= cfgData->delay; }
    bool HasTargetType(TargetType type) const;                                          // all of these
    void ChangeBuffValue(int buffIndex, int paramIndex, const std::string& paramValue); // of this trap only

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
        float time = 0; // seconds since its last hit
    };
    Inside* Find(platform::Ref<platform::Collider> collider);
    platform::Ref<Unit> TargetOf(platform::Collider& collider) const; // null for one that it isn't for
    void Attack(platform::Ref<platform::Collider> collider);
    void Hurt(platform::Collider& collider);
    void AddBuff(platform::Collider& collider);

    std::vector<Inside> colliders; // those inside a trap that hurts again and again
};

} // namespace Tessar
