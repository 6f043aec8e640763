#pragma once

#include "hall/hub_triggers.h"

namespace Tessar::Carrier {
class Carrier;
}

namespace Tessar::TankWar {

// A tank to look at, that offers the way into the tank battle.
class EntraceTank : public TriggerUIHandle {
public:
    int entranceTankId = 1001; // vehicle configuration

    EntraceTank();
    ~EntraceTank() override;
    void OnCreate() override;
    FIELDS_OF(EntraceTank, TriggerUIHandle, entranceTankId)

private:
    void Ask();
    std::unique_ptr<Carrier::Carrier> _shown;
};

} // namespace Tessar::TankWar
