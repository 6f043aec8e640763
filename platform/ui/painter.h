#pragma once
// What graphics draw with: everything is given as seen from the object's pivot, in units of the canvas.

#include "platform/render/draw2d.h"
#include "platform/render/sprite.h"
#include "platform/ui/canvas.h"

namespace platform {

// Where the points of an object lie on the screen.
struct PixelMap {
    Vector2 origin{0}, right{0}, up{0}; // pixels: of the pivot, and for each unit
    Vector2 operator()(Vector2 point) const { return origin + right * point.x + up * point.y; }
    std::optional<Vector2> Back(Vector2 pixels) const; // nothing when the object is seen edge-on or has no extent
    Rect Around(const Rect& rect) const;               // the upright rectangle that holds a turned one

    static PixelMap Of(const Canvas& canvas, Transform& transform);
};

class Painter {
public:
    Painter(const Rect& area, const PixelMap& map, const CanvasState& state) : area(area), map(map), state_(state) {}

    const Rect area; // the object's rectangle
    const PixelMap map;
    float Scale() const { return Length(map.up); } // pixels for each unit
    bool Shows(const Rect& rect) const;            // whether any of it can be seen

    // `uv` is a part of the texture, in texture coordinates. All colours are faded by the canvas groups around.
    void Quad(const std::shared_ptr<Texture>& texture, const Rect& at, const Rect& uv, const Color& color);
    void Quad(const Rect& at, const Color& color) { Quad(nullptr, at, {}, color); } // plain
    void Triangles(const std::shared_ptr<Texture>& texture, std::span<const draw2d::Vertex> vertices,
                   std::span<const uint16_t> indices); // positions in units
    // A quad whose corners are pixels already, for letters.
    void PixelQuad(const std::shared_ptr<Texture>& texture, const Vector2 (&corners)[4], const Rect& uv,
                   const Color& color);
    void ClipTo(const Rect& area); // what follows of this graphic shows only there
    Color32 Faded(const Color& color) const;

private:
    const CanvasState& state_;
};

} // namespace platform
