#pragma once

#include "foundation/input_ctrl.h"
#include "platform/ui/pointer_event.h"

namespace Tessar {

// A button on the screen that presses a key of the game. One that disappears lets go of it.
class VirtualButtonMapping : public platform::Component,
                             public platform::PointerDownHandler,
                             public platform::PointerUpHandler {
public:
    InputKeyEnum Key = InputKeyEnum::Attack;

    void PointerDown();
    void PointerUp();
    void PointerExit(); // lets go when it is held

    void OnPointerDown(const platform::PointerEvent&) override { PointerDown(); }
    void OnPointerUp(const platform::PointerEvent&) override { PointerUp(); }
    void OnCreate() override;
    void OnEnable() override { PointerExit(); }
    void OnDisable() override { PointerExit(); }
    FIELDS_OF(VirtualButtonMapping, platform::Component, Key)

private:
    std::string _keyName;
};

} // namespace Tessar
