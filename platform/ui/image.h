#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/sprite_atlas.h"

namespace platform {

enum class FillFrom { Left, Right, Bottom, Top, Radial }; // Radial: clockwise from the top
ENUM_NAMES(FillFrom, Left, Right, Bottom, Top, Radial)

// A sprite that fills its object's rectangle; without one, plain colour. Sprites with a border keep their edges.
class Image : public Graphic {
public:
    SpriteRef sprite;     // multiplied by `color`
    float fillAmount = 1; // the part that shows, from 0 to 1
    FillFrom fillFrom = FillFrom::Left;
    bool keepAspect = false; // as large as fits, with the sprite's own proportions

    void SetNativeSize();
    Vector2 NativeSize() const; // in units; 0 without a sprite

    void Draw(Painter& painter) const override;
    FIELDS_OF(Image, Graphic, sprite, fillAmount, fillFrom, keepAspect)
};

} // namespace platform
