#pragma once
// What panels are worked with, beside the platform's buttons and fields.

#include <string>
#include <vector>

#include "app/holds.h"
#include "platform/core/delegate.h"
#include "platform/ui/canvas.h"
#include "platform/ui/pointer_event.h"

namespace platform {
class Image;
}

namespace Tessar::Common {

// A bar that the player sets by pressing and dragging.
class DragBar : public platform::Component,
                public platform::PointerDownHandler,
                public platform::PointerUpHandler,
                public platform::DragHandler {
public:
    platform::Ref<platform::Image> bar;            // its fill amount, 0 to 1, is the value
    platform::Ref<platform::RectTransform> knob;   // stands at the end of the fill; may be absent
    platform::Delegate<void(float)> OnValueChange; // told once, at the release, and only if the value is another one
    float originValue = 0;                         // at the press

    void SetValue(float value); // without telling
    void OnPointerDown(const platform::PointerEvent& event) override;
    void OnPointerUp(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override { Follow(event); }
    FIELDS_OF(DragBar, platform::Component, bar, knob)

private:
    void Follow(const platform::PointerEvent& event);
};

} // namespace Tessar::Common

// Buttons of which one is chosen: keys of a choice, tabs. Stands as a field in the panel's class.
struct ButtonGroup {
    std::vector<platform::Ref<platform::RectTransform>> buttons; // a child "Chosen" shows only on the chosen one
    platform::Ref<platform::RectTransform> selectBtn;            // the chosen one
    platform::Ref<platform::RectTransform> selectBg;             // moves under it; beside the buttons, may be absent

    void OnSelectBtn(platform::Ref<platform::RectTransform> btn);
    void Select(int index);
    void Listen(platform::Delegate<void(int index)> clicked); // to all buttons; this alone chooses nothing
    FIELDS(ButtonGroup, buttons, selectBg)
};

// Lets keys click what stands beside it, a button or a click listener, whenever a pointer could: not under a mask, a
// question or a hint. Where several could answer, the latest does.
class ButtonKeys : public platform::Component {
public:
    std::vector<std::string> names; // among the buttons of the input settings

    void OnFrame() override;
    void OnLateFrame() override;
    FIELDS_OF(ButtonKeys, platform::Component, names)
};

// Stands on a panel that covers the place: nobody can fight or walk there before it is closed, so game time stands still.
class StopsTime : public platform::Component {
public:
    void OnEnable() override { _time.Take(); }
    void OnFrame() override { _time.Take(); } // the panel outlives its scene, the hold doesn't
    void OnDisable() override { _time.Release(); }
    FIELDS_OF(StopsTime, platform::Component)

private:
    Tessar::Hold _time{Tessar::Holds::time};
};

// Repeats an action while it is held. Some of it has no caller yet.
class ExButton : public platform::Component,
                 public platform::PointerDownHandler,
                 public platform::PointerUpHandler,
                 public platform::PointerExitHandler {
public:
    platform::Action buttonDown, buttonAction, buttonRelease;
    bool isDown = false;
    float pressTimer = 0; // seconds since the press or the last repeat

    void SetAction(platform::Action action, platform::Action release = {}, platform::Action down = {});
    void OnPointerDown(const platform::PointerEvent&) override;
    void OnPointerUp(const platform::PointerEvent&) override { Release(); }
    void OnPointerExit(const platform::PointerEvent&) override { Release(); }
    void OnDisable() override { isDown = false; }
    void OnFrame() override;
    FIELDS_OF(ExButton, platform::Component)

private:
    void Release();
};
