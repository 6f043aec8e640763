#pragma once

#include "platform/ui/canvas.h"

namespace platform {

// What a panel stands on: covers the whole screen, however the panel moves, and keeps the pointer from what lies below.
class Backdrop : public Graphic {
public:
    // For panels that fill the screen: the world is a mere hint, and the interface below isn't drawn.
    bool blurs = false;

    void Draw(Painter& painter) const override;
    FIELDS_OF(Backdrop, Graphic, blurs)
};

// Lets its object come and go with a short movement. Only the eye waits for it: pointer and code find the object there,
// or gone, at once. Real time, as play may stand still.
class PanelMotion : public CanvasPart {
public:
    float from = 0.85f; // the size at which it begins

    void Apply(CanvasState& state) const override;
    void OnEnable() override;
    void OnDeactivate() override;
    FIELDS_OF(PanelMotion, CanvasPart, from)

private:
    float since_ = -1; // real time at which it came or went
};

} // namespace platform
