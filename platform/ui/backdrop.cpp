/*
 * Draws a quad over the whole screen and animates a panel's coming and going. Enabling and
 * deactivating stamp the real time and set `lingers`, by which Apply chooses between opening and
 * closing. Apply itself clears `lingers` once the closing is over.
 */
#include "platform/ui/backdrop.h"

#include <cmath>

#include "platform/core/time.h"
#include "platform/scene/object.h"
#include "platform/ui/painter.h"

namespace platform {

void Backdrop::Draw(Painter& painter) const {
    auto screen = draw2d::ScreenSize();
    Vector2 corners[] = {{0, 0}, {0, screen.y}, {screen.x, screen.y}, {screen.x, 0}};
    if (blurs) {
        Color seen = {1, 1, 1, 1};
        if (painter.Faded(seen).a == 255) draw2d::Clear();                 // it would only be blurred away
        painter.PixelQuad(draw2d::Behind(), corners, {0, 1, 1, -1}, seen); // its rows go up
    }
    painter.PixelQuad(nullptr, corners, {}, color);
}

void PanelMotion::OnEnable() {
    since_ = time::Real();
    rectTransform()->lingers = false;
}

void PanelMotion::OnDeactivate() {
    // While activeSelf is still true only a parent was switched off, and no closing movement
    // starts.
    if (gameObject()->activeSelf()) return; // a parent went
    since_ = time::Real();
    rectTransform()->lingers = true;
}

void PanelMotion::Apply(CanvasState& state) const {
    constexpr float Opening = 0.18f, Closing = 0.12f; // seconds
    if (!state.drawn) return;
    auto rect = rectTransform();
    float part = (time::Real() - since_) / (rect->lingers ? Closing : Opening);
    if (rect->lingers) {
        if (part >= 1) rect->lingers = false;
        state.alpha *= std::max(1 - part, 0.0f);
    } else if (part < 1) {
        constexpr float Overshoot = 1.7f;
        float left = part - 1; // the way that is still to go, negative
        // Gives 0 at part 0, about 1.09 at 0.5 and 1 at the end: from 0.85, the size is 1.013
        // halfway and then settles at 1.
        float eased = 1 + left * left * ((Overshoot + 1) * left + Overshoot);
        state.alpha *= std::min(part * 1.5f, 1.0f);
        state.Zoom(from + (1 - from) * eased, gameObject()->place());
    }
}

} // namespace platform

RECORD(platform::Backdrop)
RECORD(platform::PanelMotion)
