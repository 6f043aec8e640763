#pragma once

#include "platform/scene/component.h"

namespace Tessar::Carrier {
class Carrier;
}

namespace Tessar::TankWar {

// A tank to look at, that offers the way into the tank battle.
class EntraceTank : public platform::Component {
public:
    int entranceTankId = 1001; // vehicle configuration

    EntraceTank();
    ~EntraceTank() override;
    void OnCreate() override;
    void OnTriggerEnter(platform::Ref<platform::Collider> other) override;
    void OnTriggerExit(platform::Ref<platform::Collider> other) override;
    void OnDisable() override;
    FIELDS_OF(EntraceTank, platform::Component, entranceTankId)

private:
    void Ask();
    std::unique_ptr<Carrier::Carrier> _shown;
};

} // namespace Tessar::TankWar
