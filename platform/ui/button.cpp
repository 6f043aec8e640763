/*
 * Turns a click into a method call on the nearest object that has the method, then into calls of
 * the listeners. Pressing and hovering only set flags. Apply turns these into shade, opacity and
 * size for the button and its children whenever a canvas state is gathered.
 */
#include "platform/ui/button.h"

#include <algorithm>

#include "platform/core/log.h"

namespace platform {

void Button::RemoveListener(const Action& listener) {
    auto found = std::ranges::find(listeners_, listener);
    if (found != listeners_.end()) listeners_.erase(found);
}

void Button::Click() {
    if (!interactable || !ui::StateOf(transform()).interactable) return;
    if (!click.empty() && !CallMethod())
        log::Error("nothing above the button {} has a method {}", gameObject()->name(), click);
    auto told = listeners_; // a listener may add or remove others
    // A listener that an earlier one removed during this click is skipped; one added now waits for
    // the next click.
    for (auto& listener : told)
        if (std::ranges::find(listeners_, listener) != listeners_.end())
            Guarded(gameObject()->name(), [&] { listener(); });
}

Ref<Component> Button::Handler() const {
    if (click.empty()) return nullptr;
    // Starts at the button's own object; methods listed by base types count too.
    for (auto at = transform(); at; at = at->parent())
        for (auto* component : at->gameObject()->Components())
            for (auto* type = &component->GetRecordType(); type; type = type->base)
                if (std::ranges::any_of(type->methods, [&](auto& method) { return method.name == click; }))
                    return component;
    return nullptr;
}

void Button::OnEnable() {
    // A search without result keeps the earlier handler, which CallMethod falls back on.
    if (auto found = Handler()) handler_ = found;
}

bool Button::CallMethod(bool onlyAsk) const {
    auto handler = Handler();
    if (!handler) handler = handler_;
    if (handler && !onlyAsk)
        Guarded(gameObject()->name(), [&] { handler->GetRecordType().Call(handler->RecordAddress(), click); });
    return handler != nullptr;
}

void Button::Apply(CanvasState& state) const {
    constexpr float PressedSize = 0.95f;
    state.pressable = true;
    // Disabled wins over pressed, and pressed over hovered.
    if (!interactable || !state.interactable) {
        state.shade *= 0.55f;
        state.alpha *= 0.8f;
    } else if (pressed_) {
        state.shade *= 0.85f;
        state.Zoom(PressedSize, gameObject()->place());
    } else if (hovered_) {
        state.shade *= 1.1f;
    }
}

} // namespace platform

RECORD(platform::Button)
