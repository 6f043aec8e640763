/*
 * Turns places given in canvas units, as seen from an object's pivot, into pixels and hands them
 * to draw2d. PixelMap holds the pivot in pixels and one pixel vector for each axis, so turning and
 * scaling come with every mapped point. The Painter adds the colour and clip of the canvas state,
 * which it holds by reference: that state must outlive it.
 */
#include "platform/ui/painter.h"

#include <algorithm>

namespace platform {

PixelMap PixelMap::Of(const Canvas& canvas, Transform& transform) {
    float scale = Canvas::UnitsPerWorldUnit * canvas.PixelsPerUnit();
    auto turn = transform.rotation();
    auto size = transform.lossyScale();
    auto axis = [&](Vector3 direction) { return Vector2(turn * (direction * size)) * scale; };
    return {canvas.WorldToPixels(transform.position()), axis({1, 0, 0}), axis({0, 1, 0})};
}

// Solves right * a + up * b = p by determinants. With right (2, 0), up (0, 4) and p (6, 8) the
// area is 8, and the point is (24 / 8, 16 / 8) = (3, 2).
std::optional<Vector2> PixelMap::Back(Vector2 pixels) const {
    float area = right.x * up.y - right.y * up.x;
    if (std::abs(area) < 1e-9f) return std::nullopt;
    Vector2 p = pixels - origin;
    return Vector2(p.x * up.y - p.y * up.x, right.x * p.y - right.y * p.x) / area;
}

Rect PixelMap::Around(const Rect& rect) const {
    Vector2 low{1e9f}, high{-1e9f};
    for (float x : {rect.x, rect.x + rect.width})
        for (float y : {rect.y, rect.y + rect.height}) {
            auto corner = (*this)({x, y});
            low = glm::min(low, corner);
            high = glm::max(high, corner);
        }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Tests the upright box around the rectangle, so a turned one may count as shown when only its box
// meets the screen. Boxes that merely touch at an edge do not meet.
bool Painter::Shows(const Rect& rect) const {
    auto pixels = map.Around(rect);
    auto meets = [&](const Rect& other) {
        return pixels.x < other.x + other.width && other.x < pixels.x + pixels.width &&
               pixels.y < other.y + other.height && other.y < pixels.y + pixels.height;
    };
    auto screen = draw2d::ScreenSize();
    return meets({0, 0, screen.x, screen.y}) && (!state_.clip || meets(*state_.clip));
}

void Painter::ClipTo(const Rect& part) {
    // Narrowed on a copy: the canvas state, and with it what others draw, keeps its own clip.
    auto narrowed = state_;
    narrowed.ClipTo(map.Around(part));
    draw2d::SetScissor(narrowed.clip);
}

Color32 Painter::Faded(const Color& color) const {
    return Color{color.r * state_.shade, color.g * state_.shade, color.b * state_.shade, color.a * state_.alpha};
}

// Corners run from the lower left to the upper left, upper right and lower right. The lower ones
// get the larger v, since texture rows count downwards while positions count up.
void Painter::PixelQuad(const std::shared_ptr<Texture>& texture, const Vector2 (&corners)[4], const Rect& uv,
                        const Color& color) {
    static constexpr uint16_t Indices[] = {0, 1, 2, 0, 2, 3};
    auto shade = Faded(color);
    float right = uv.x + uv.width, bottom = uv.y + uv.height;
    draw2d::Vertex vertices[] = {{corners[0], {uv.x, bottom}, shade},
                                 {corners[1], {uv.x, uv.y}, shade},
                                 {corners[2], {right, uv.y}, shade},
                                 {corners[3], {right, bottom}, shade}};
    draw2d::Triangles(texture, vertices, Indices);
}

void Painter::Quad(const std::shared_ptr<Texture>& texture, const Rect& at, const Rect& uv, const Color& color) {
    float right = at.x + at.width, top = at.y + at.height;
    PixelQuad(texture, {map({at.x, at.y}), map({at.x, top}), map({right, top}), map({right, at.y})}, uv, color);
}

void Painter::Triangles(const std::shared_ptr<Texture>& texture, std::span<const draw2d::Vertex> vertices,
                        std::span<const uint16_t> indices) {
    // The caller's vertices are read-only, so a copy is placed and faded.
    std::vector<draw2d::Vertex> placed(vertices.begin(), vertices.end());
    for (auto& vertex : placed) {
        vertex.position = map(vertex.position);
        auto& c = vertex.color;
        c = Faded({float(c.r) / 255, float(c.g) / 255, float(c.b) / 255, float(c.a) / 255});
    }
    draw2d::Triangles(texture, placed, indices);
}

} // namespace platform
