#pragma once

#include "platform/render/renderer.h"
#include "platform/ui/text_layout.h"

namespace platform {

// A text that stands in the world, around its object's place, and turns to the camera.
class WorldText : public Renderer {
public:
    std::string text;  // may hold colour marks, as on the canvas
    float size = 0.5f; // height of a Chinese letter, world units in the object's scale
    bool bold = true;
    Color color;
    Color outlineColor{0.05f, 0.07f, 0.13f, 1};

    void Draw(DrawList& list) override;
    FIELDS_OF(WorldText, Renderer, text, size, bold, color, outlineColor)

private:
    TextLayout layout_;
    std::string laidText_;
    bool laidBold_ = false;
};

} // namespace platform
