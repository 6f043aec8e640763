#pragma once

#include "platform/core/delegate.h"
#include "platform/scene/component.h"

namespace Tessar {

// Base of the zones that notice the hero: doors, stands, entrances. Sits beside a trigger collider.
class PlayerTrigger : public platform::Component {
public:
    platform::Delegate<bool()> CheckAction; // whether he may enter; null: always
    platform::Action PlayerEnterAction, PlayerExitAction;

    bool CheckCondition() const { return !CheckAction || CheckAction(); }
    virtual void OnPlayerEnter();
    virtual void OnPlayerExit(); // also when the zone goes off, wherever he is

    void OnTriggerEnter(platform::Ref<platform::Collider> other) override;
    void OnTriggerExit(platform::Ref<platform::Collider> other) override;
    void OnDisable() override;
    FIELDS_OF(PlayerTrigger, platform::Component)
};

} // namespace Tessar
