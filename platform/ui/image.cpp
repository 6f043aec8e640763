/*
 * Draws a sprite, or plain colour, as textured quads or as a radial fan. Draw settles the area and
 * finds the texture part through pages; from there on a Piece pairs a place on the canvas with its
 * share of the texture. Slice turns one Piece into up to nine, and Cut trims each to the filled
 * part. Canvas places count upwards from the lower edge, texture places downwards from the upper
 * one, so the helpers flip the vertical direction.
 */
#include "platform/ui/image.h"

#include <algorithm>

#include "platform/ui/pages.h"
#include "platform/ui/painter.h"

namespace platform {
namespace {

constexpr float PixelsPerUnit = 100; // of a sprite that isn't drawn finer than the canvas

// 200 pixels per unit give 0.5 canvas units for each pixel; the lower bound keeps a 0 from
// dividing.
float UnitsPerPixel(const Sprite& sprite) { return PixelsPerUnit / std::max(sprite.pixelsPerUnit, 1e-3f); }

// A rectangle with its part of the texture, which runs from the upper left corner.
struct Piece {
    Rect at, uv;
};

Piece Cut(const Piece& piece, const Rect& shown) {
    float left = std::max(piece.at.x, shown.x), right = std::min(piece.at.x + piece.at.width, shown.x + shown.width);
    float low = std::max(piece.at.y, shown.y), high = std::min(piece.at.y + piece.at.height, shown.y + shown.height);
    // No overlap gives a piece of width 0, which Draw passes over.
    if (right <= left || high <= low) return {};
    float u = piece.uv.width / piece.at.width, v = piece.uv.height / piece.at.height;
    return {{left, low, right - left, high - low},
            {piece.uv.x + (left - piece.at.x) * u, piece.uv.y + (piece.at.y + piece.at.height - high) * v,
             (right - left) * u, (high - low) * v}};
}

// Three by three pieces whose corners keep their size, as long as there is room for them.
std::vector<Piece> Slice(const Piece& whole, const Sprite& sprite) {
    Vector4 border = sprite.border * UnitsPerPixel(sprite); // left, bottom, right, top
    // Borders of 30 and 30 in a width of 40 shrink by 40 / 60 to 20 each. One factor serves both
    // directions, so corners keep their proportions.
    float fit = std::min({1.0f, whole.at.width / std::max(border.x + border.z, 1e-3f),
                          whole.at.height / std::max(border.y + border.w, 1e-3f)});
    border *= fit;
    auto& [at, uv] = whole;
    float xs[] = {at.x, at.x + border.x, at.x + at.width - border.z, at.x + at.width};
    // From top to bottom, so that row 0 meets vs[0], the upper edge of the texture.
    float ys[] = {at.y + at.height, at.y + at.height - border.w, at.y + border.y, at.y};
    float du = uv.width / sprite.area.width, dv = uv.height / sprite.area.height;
    // The texture is cut at the unshrunk border: corners that had to shrink still show all of
    // their pixels.
    float us[] = {uv.x, uv.x + sprite.border.x * du, uv.x + uv.width - sprite.border.z * du, uv.x + uv.width};
    float vs[] = {uv.y, uv.y + sprite.border.w * dv, uv.y + uv.height - sprite.border.y * dv, uv.y + uv.height};
    std::vector<Piece> pieces;
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            if (xs[column + 1] > xs[column] && ys[row] > ys[row + 1])
                pieces.push_back({{xs[column], ys[row + 1], xs[column + 1] - xs[column], ys[row] - ys[row + 1]},
                                  {us[column], vs[row], us[column + 1] - us[column], vs[row + 1] - vs[row]}});
    return pieces;
}

Rect Filled(const Rect& area, FillFrom from, float amount) {
    Rect part = area;
    if (from == FillFrom::Left || from == FillFrom::Right) part.width *= amount;
    else part.height *= amount;
    // Moves the part so that the named side stays put: a quarter of a width of 200, from the
    // right, is 50 wide and starts at 150.
    if (from == FillFrom::Right) part.x += area.width - part.width;
    if (from == FillFrom::Top) part.y += area.height - part.height;
    return part;
}

// A fan from the middle, clockwise from the top, along the rectangle's edge.
void DrawRadial(Painter& painter, const std::shared_ptr<Texture>& texture, const Piece& whole, float amount,
                const Color& color) {
    auto& [at, uv] = whole;
    Vector2 middle{at.x + at.width / 2, at.y + at.height / 2};
    Color32 shade = color;
    std::vector<draw2d::Vertex> vertices;
    std::vector<uint16_t> indices;
    auto add = [&](Vector2 p) {
        Vector2 part{(p.x - at.x) / at.width, (at.y + at.height - p.y) / at.height};
        vertices.push_back({p, {uv.x + part.x * uv.width, uv.y + part.y * uv.height}, shade});
    };
    add(middle);
    constexpr int Steps = 64; // every eighth one meets a corner
    float end = amount * Steps;
    for (int i = 0;; ++i) {
        // The last step is cut to the exact end: an amount of 0.3 ends at 19.2, so i = 20 adds its
        // point at 19.2 and the loop stops.
        float step = std::min(static_cast<float>(i), end);
        float angle = step / Steps * 2 * Pi;
        Vector2 direction{std::sin(angle), std::cos(angle)};
        // Moves the point from a circle out to a square: at 45 degrees (0.71, 0.71) becomes (1,
        // 1), the corner.
        direction /= std::max(std::abs(direction.x), std::abs(direction.y));
        add(middle + direction * Vector2(at.width, at.height) * 0.5f);
        if (i > 0) {
            auto last = static_cast<uint16_t>(vertices.size() - 1);
            indices.insert(indices.end(), {0, static_cast<uint16_t>(last - 1), last});
        }
        if (static_cast<float>(i) >= end) break;
    }
    painter.Triangles(texture, vertices, indices);
}

} // namespace

Vector2 Image::NativeSize() const {
    auto shown = sprite.get();
    return shown ? shown->Size() * UnitsPerPixel(*shown) : Vector2();
}

void Image::SetNativeSize() {
    if (sprite) rectTransform()->SetSize(NativeSize());
}

void Image::Draw(Painter& painter) const {
    float amount = std::clamp(fillAmount, 0.0f, 1.0f);
    Rect area = painter.area;
    if (color.a <= 0 || !(amount > 0) || area.width <= 0 || area.height <= 0 || !painter.Shows(area)) return;
    auto shown = sprite.Soon();
    if (!shown && !sprite.name().empty()) return; // not yet; or missing, and told
    if (shown && keepAspect) {
        auto size = shown->Size();
        float scale = std::min(area.width / size.x, area.height / size.y);
        auto center = Vector2(area.x, area.y) + Vector2(area.width, area.height) * 0.5f;
        area = {center.x - size.x * scale / 2, center.y - size.y * scale / 2, size.x * scale, size.y * scale};
    }
    auto part = pages::Find(shown);
    Piece whole{area, part.TextureArea()};
    if (amount < 1 && fillFrom == FillFrom::Radial) return DrawRadial(painter, part.texture, whole, amount, color);

    // Sliced at the full area and cut afterwards, so that a partly filled bar loses its end
    // instead of squeezing its borders.
    auto pieces = shown && shown->border != Vector4(0) ? Slice(whole, *shown) : std::vector{whole};
    auto visible = Filled(area, fillFrom, amount);
    for (auto& piece : pieces) {
        auto cut = amount < 1 ? Cut(piece, visible) : piece;
        if (cut.at.width > 0) painter.Quad(part.texture, cut.at, cut.uv, color);
    }
}

} // namespace platform

RECORD(platform::Image)
