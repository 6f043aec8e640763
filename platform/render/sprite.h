#pragma once

#include "platform/assets/asset.h"
#include "platform/render/texture.h"

namespace platform {

// A picture: a whole texture or a part of one. This is what a picture's path loads. The file is a PNG, or a drawing
// written as text (see drawing.h).
struct Sprite : Asset {
    std::shared_ptr<Texture> texture;
    Rect area;         // of the texture, in pixels from its upper left corner
    Vector4 border{0}; // left, bottom, right, top in pixels: these edges keep their size when the picture is stretched
    Vector2 pivot{0.5f};       // from the lower left corner, as parts of the size
    float pixelsPerUnit = 100; // how many pixels make a unit of the world

    Vector2 Size() const { return {area.width, area.height}; } // pixels
    Rect TextureArea() const;                                  // as texture coordinates

    bool Load(std::string_view bytes, ReadContext& context) override;
    FIELDS_OF(Sprite, Asset, border, pivot, pixelsPerUnit)
};

} // namespace platform
