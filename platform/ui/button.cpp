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
    auto told = listeners_; // a listener may add or remove others
    for (auto& listener : told)
        if (std::ranges::find(listeners_, listener) != listeners_.end()) Guarded(gameObject()->name(), [&] { listener(); });
}

void Button::Apply(CanvasState& state) const {
    if (!interactable || !state.interactable) {
        state.shade *= 0.55f;
        state.alpha *= 0.8f;
    } else if (pressed_) {
        state.shade *= 0.75f;
    } else if (hovered_) {
        state.shade *= 1.1f;
    }
}

} // namespace platform

RECORD(platform::Button)
