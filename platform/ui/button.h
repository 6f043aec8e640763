#pragma once

#include "platform/core/delegate.h"
#include "platform/ui/canvas.h"
#include "platform/ui/pointer_event.h"

namespace platform {

// Makes its object a button: whatever it and its children show is smaller and darker while it is pressed.
//
//     {"name": "Close", "Button": {"click": "Close"}}
//
// calls the method `Close` of the nearest object above that has one, among those that its class lists with METHODS. It
// still does when the button has been moved elsewhere since it was switched on.
class Button : public CanvasPart,
               public PointerDownHandler,
               public PointerUpHandler,
               public PointerEnterHandler,
               public PointerExitHandler,
               public PointerClickHandler {
public:
    bool interactable = true; // false: greyed out and deaf, though it still takes the pointer

    std::string click; // the method that a click calls, before the listeners

    // Each click runs the listeners in the order in which they were added.
    void AddListener(Action listener) { listeners_.push_back(std::move(listener)); }
    void RemoveListener(const Action& listener); // the first that is equal
    void Click();                                // as if a player did it

    // Calls the method for the object with the button, or answers whether there is one to call.
    bool CallMethod(bool onlyAsk = false) const;

    void Apply(CanvasState& state) const override;
    bool ReachesFurther() const override { return true; }
    void OnPointerDown(const PointerEvent&) override { pressed_ = true; }
    void OnPointerUp(const PointerEvent&) override { pressed_ = false; }
    void OnPointerEnter(const PointerEvent& event) override { hovered_ = event.pointer == 0; }
    void OnPointerExit(const PointerEvent&) override { hovered_ = pressed_ = false; }
    void OnPointerClick(const PointerEvent&) override { Click(); }
    void OnEnable() override;
    void OnDisable() override { hovered_ = pressed_ = false; }
    FIELDS_OF(Button, CanvasPart, interactable, click)

private:
    Ref<Component> Handler() const; // whose method it is, as the button hangs now

    std::vector<Action> listeners_;
    Ref<Component> handler_; // the latest
    bool pressed_ = false, hovered_ = false;
};

} // namespace platform
