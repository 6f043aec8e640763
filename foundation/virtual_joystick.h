#pragma once

#include <memory>
#include <string>

#include "foundation/virtual_input.h"
#include "platform/core/delegate.h"
#include "platform/ui/pointer_event.h"
#include "platform/ui/rect_transform.h"

namespace Tessar {

// A stick on the screen: a knob that follows the finger within its range, and feeds two axes with its direction.
class VirtualJoystick : public platform::Component,
                        public platform::PointerDownHandler,
                        public platform::PointerUpHandler,
                        public platform::DragHandler {
public:
    platform::Ref<platform::RectTransform> joystick;      // the knob, beside the range
    platform::Ref<platform::RectTransform> joystickRange; // its middle is the knob's place, half its width the way
    std::string horizontalName = "Horizontal", VerticalName = "Vertical";

    void Begin();
    void End();     // unregisters the axes
    void PointUp(); // the axes go back to zero
    void Move(platform::Vector2 localPoint);
    platform::Vector2 GetLocalPoint(const platform::PointerEvent& event) const; // as the knob's parent sees it

    void OnPointerDown(const platform::PointerEvent& event) override;
    void OnPointerUp(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override;
    void OnEnable() override { PointUp(); }
    void OnStart() override { Begin(); }
    void OnDisable() override { Release(); }
    FIELDS_OF(VirtualJoystick, platform::Component, joystick, joystickRange, horizontalName, VerticalName)

private:
    void PlaceKnob(platform::Vector2 localPoint);
    void Release();

    platform::Vector2 originPoint_{0};
    float range = 0;
    std::shared_ptr<VirtualAxis> VirtualAxisX_, VirtualAxisY_;
};

class LeftVirtualJoystick : public VirtualJoystick {
public:
    void OnStart() override;
    FIELDS_OF(LeftVirtualJoystick, VirtualJoystick)
};

class RightVirtualJoystick : public VirtualJoystick {
public:
    void OnStart() override;
    FIELDS_OF(RightVirtualJoystick, VirtualJoystick)
};

// An area of the screen whose touches move a stick.
class JoystickThrough : public platform::Component,
                        public platform::PointerDownHandler,
                        public platform::PointerUpHandler,
                        public platform::DragHandler {
public:
    platform::Delegate<void(const platform::PointerEvent&)> OnDownAction; // runs before the stick gets the touch
    platform::Ref<VirtualJoystick> target;

    void OnPointerDown(const platform::PointerEvent& event) override;
    void OnPointerUp(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override;
    void OnDisable() override { OnPointerUp({}); }
    FIELDS_OF(JoystickThrough, platform::Component, target)
};

} // namespace Tessar
