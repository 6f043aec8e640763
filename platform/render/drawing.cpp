/*
 * Turns a drawing's shapes into the pixels of a sprite. DrawInto expands the shapes into brushes,
 * one for each copy that is to stand there, then cuts the picture into bands of rows that threads
 * fill side by side. For each brush a band measures how far a pixel lies from the outline, makes a
 * coverage of that distance and blends the colour over what is there already, so later shapes lie
 * on top. The brushes are complete before the first thread starts and are only read after that.
 */
#include "platform/render/drawing.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <thread>

namespace platform {
namespace {

// How far a point lies outside of a shape; negative inside.

float ToBox(Vector2 p, Vector2 half, float radius) {
    // More than half the shorter side can't be rounded: a half of (30, 10) with a radius of 12
    // gets 10, which makes round ends.
    radius = std::min(radius, std::min(half.x, half.y));
    Vector2 d = glm::abs(p) - half + radius;
    // The first term counts outside, the second inside. With a half of (30, 20) and no radius, the
    // point (33, 24) gives d = (3, 4) and lies 5 outside, while the middle gives -20.
    return Length(glm::max(d, Vector2(0))) + std::min(std::max(d.x, d.y), 0.0f) - radius;
}

float ToSegment(Vector2 p, Vector2 a, Vector2 b) {
    Vector2 along = b - a;
    float length = glm::dot(along, along);
    // `length` is the squared one, so t is the part of the way from a to b. If both are the same
    // point, t stays 0 and the distance to a is left.
    float t = length > 0 ? std::clamp(glm::dot(p - a, along) / length, 0.0f, 1.0f) : 0;
    return Length(p - a - along * t);
}

float ToLine(Vector2 p, const std::vector<Vector2>& points) {
    float nearest = points.size() == 1 ? Length(p - points[0]) : std::numeric_limits<float>::max();
    for (size_t i = 1; i < points.size(); ++i) nearest = std::min(nearest, ToSegment(p, points[i - 1], points[i]));
    return nearest;
}

float ToPolygon(Vector2 p, const std::vector<Vector2>& points) {
    float nearest = std::numeric_limits<float>::max();
    bool inside = false;
    for (size_t i = 0, last = points.size() - 1; i < points.size(); last = i++) {
        Vector2 a = points[last], b = points[i];
        nearest = std::min(nearest, ToSegment(p, a, b));
        // Counts the edges that a ray to the right crosses; an odd number means inside. The first
        // test also keeps level edges out, for which the division would be by zero.
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
    }
    return inside ? -nearest : nearest;
}

// Zero degrees points up and 90 to the right, so x takes the sine and y the cosine.
Vector2 Clockwise(float degrees, float radius) {
    float angle = glm::radians(degrees);
    return Vector2(std::sin(angle), std::cos(angle)) * radius;
}

// A shape ready to be drawn.
struct Brush {
    Shape shape;
    Vector2 at;                  // its middle
    Vector2 half;                // of a box
    std::vector<Vector2> points; // outline of what is not a box or circle
    float sine, cosine;

    Brush(const Shape& shape, Vector2 picture)
        : shape(shape), at(shape.at), half((shape.size == Vector2(0) ? picture : shape.size) * 0.5f),
          points(shape.points), sine(std::sin(glm::radians(shape.turn))), cosine(std::cos(glm::radians(shape.turn))) {
        // Five corners make ten points, 36 degrees apart; those with an odd number are the
        // notches.
        if (shape.shape == ShapeKind::Star)
            for (int i = 0; i < shape.corners * 2; ++i)
                points.push_back(
                    Clockwise(180.0f * float(i) / float(shape.corners), shape.radius * (i % 2 ? shape.inner : 1)));
        if (shape.shape == ShapeKind::Arc) {
            // One step for about 5 degrees: an arc of 90 gets 18 steps and so 19 points.
            int steps = std::max(2, static_cast<int>(std::abs(shape.angle) / 5));
            for (int i = 0; i <= steps; ++i)
                points.push_back(Clockwise(shape.from + shape.angle * float(i) / float(steps), shape.radius));
        }
    }

    bool Open() const { return shape.shape == ShapeKind::Line || shape.shape == ShapeKind::Arc; }

    // Expects a point that has gone through Local. Lines and arcs return early, because they have
    // no inside and `line` is already their thickness. Without points the shape is endlessly far
    // away, so nothing of it is painted. For an outline with a line of 4, distances of 0 and -4
    // both become 0, and -2 stays the deepest point.
    float Distance(Vector2 p) const {
        float distance;
        if (shape.shape == ShapeKind::Box) distance = ToBox(p, half, shape.radius);
        else if (shape.shape == ShapeKind::Circle) distance = Length(p) - shape.radius;
        else if (points.empty()) distance = std::numeric_limits<float>::max();
        else if (Open()) return ToLine(p, points) - std::max(shape.line, 1.0f) / 2;
        else distance = ToPolygon(p, points) - (shape.shape == ShapeKind::Polygon ? shape.radius : 0);
        // The outline lies within the shape, so that it ends where the filled one does.
        return shape.line > 0 ? std::abs(distance + shape.line / 2) - shape.line / 2 : distance;
    }

    // Undoes the turn, so that the other methods can treat the shape as upright. Area turns the
    // other way; the two must stay opposites, or Paint would look for the shape in the wrong
    // place.
    Vector2 Local(Vector2 p) const {
        p -= at;
        return {p.x * cosine - p.y * sine, p.x * sine + p.y * cosine};
    }

    // The corners of what it covers, in the picture.
    std::pair<Vector2, Vector2> Area() const {
        Vector2 low{0}, high{0};
        auto hold = [&](Vector2 p) {
            p = Vector2(p.x * cosine + p.y * sine, p.y * cosine - p.x * sine);
            low = glm::min(low, p);
            high = glm::max(high, p);
        };
        if (shape.shape == ShapeKind::Box)
            for (float x : {-half.x, half.x})
                for (float y : {-half.y, half.y}) hold({x, y});
        for (auto& point : points) hold(point);
        // The 1 leaves room for the smooth edge. Radius counts only where the points or corners
        // don't already contain it: a box's rounding lies within its size, a polygon's is added
        // around its points.
        float edge = 1 + (Open() ? std::max(shape.line, 1.0f) / 2 + shape.soft : 0) +
                     (shape.shape == ShapeKind::Circle || shape.shape == ShapeKind::Polygon ? shape.radius : 0);
        return {at + low - edge, at + high + edge};
    }

    // Local's y then depends on the picture's y alone, and so does ColorAt. Draw and Paint use
    // this to work out the colour once for a whole row.
    bool Level() const { return sine == 0; } // each row of the picture has one colour

    Color ColorAt(Vector2 p) const {
        // A negative opacity is the mark for a second colour that was not given.
        if (shape.to.a < 0) return shape.color;
        float top = shape.shape == ShapeKind::Box ? half.y : shape.radius, bottom = -top;
        if (!shape.points.empty()) {
            auto [low, high] = std::ranges::minmax(shape.points, {}, &Vector2::y);
            top = high.y, bottom = low.y;
        }
        // A shape without height, such as a level line, keeps its first colour instead of dividing
        // by zero.
        return top > bottom ? Lerp(shape.color, shape.to, (top - p.y) / (top - bottom)) : shape.color;
    }

    // Of a pixel that lies so far outside.
    float Coverage(float distance, float pixel) const {
        // A hard edge fades over one pixel, half of it on each side, so a distance of 0 gives 0.5.
        // With soft = 10 the shift makes 0 give nothing and -10 give full coverage.
        float fade = std::max(shape.soft, pixel);
        if (shape.soft > 0) distance += fade / 2; // a soft edge fades inwards, so that shadows stay within their size
        float t = std::clamp(0.5f - distance / fade, 0.0f, 1.0f);
        return shape.soft > 0 ? t * t * (3 - 2 * t) : t;
    }
};

// Colours here are not multiplied by their opacity, so the mix has to be divided by the sum. Half
// opaque over opaque gives alpha 0.5, rest 0.5 and sum 1. Erasing lowers only the opacity and
// leaves the colour.
void Blend(Color& below, Color above, float coverage, bool erase) {
    if (erase) {
        below.a *= 1 - coverage;
        return;
    }
    float alpha = above.a * coverage, rest = below.a * (1 - alpha), sum = alpha + rest;
    if (sum <= 0) return;
    auto mix = [&](float a, float b) { return (a * alpha + b * rest) / sum; };
    below = {mix(above.r, below.r), mix(above.g, below.g), mix(above.b, below.b), sum};
}

// Numbers from -1 to 1, the same in every run.
struct Chance {
    uint32_t state;
    float Next() {
        state = state * 1664525u + 1013904223u;
        // The upper 24 bits fit a float exactly; divided by 2^23 they run from 0 to just below 2.
        return float(state >> 8) / float(1 << 23) - 1;
    }
};

// The shape as often as it stands there.
void AddBrushes(std::vector<Brush>& brushes, const Shape& shape, const Drawing& drawing, Chance chance) {
    // At least one stands there, even if `repeat` is 0.
    auto count = glm::max(glm::floor(shape.repeat + 0.5f), Vector2(1));
    Vector2 step{shape.step.x != 0 ? shape.step.x : drawing.size.x / count.x,
                 shape.step.y != 0 ? shape.step.y : drawing.size.y / count.y};
    for (float row = 0; row < count.y; ++row)
        for (float column = 0; column < count.x; ++column) {
            Shape one = shape;
            if (shape.ring > 0) {
                float angle = shape.turn + 360 * column / count.x;
                one.at += Clockwise(angle, shape.ring + row * shape.step.y);
                one.turn = angle;
            } else {
                // Centres the grid on `at`: of 7 columns with a step of 66, the first is moved by
                // -198, the fourth by 0.
                one.at += (Vector2(column, row) - (count - 1.0f) * 0.5f) * step;
            }
            one.at += Vector2(chance.Next(), chance.Next()) * shape.scatter;
            one.turn += chance.Next() * shape.spin;
            float bright = 1 + chance.Next() * shape.vary, large = 1 + chance.Next() * shape.grow;
            // Comes after the other numbers have been drawn, so that a copy left out uses up as
            // many as one that stays. Changing `chance` therefore doesn't shuffle the rest. With
            // the default of 1 none is left out, as the number stays below 1.
            if (chance.Next() * 0.5f + 0.5f > shape.chance) continue;
            for (Color* color : {&one.color, &one.to}) color->r *= bright, color->g *= bright, color->b *= bright;
            one.size *= large;
            one.radius *= large;
            for (auto& point : one.points) point *= large;
            brushes.emplace_back(one, drawing.size);
            if (!drawing.tiled) continue;
            auto [low, high] = brushes.back().Area();
            // Kept apart, because back() is the moved copy after each push.
            Brush origin = brushes.back();
            for (float x : {-1.0f, 0.0f, 1.0f})
                for (float y : {-1.0f, 0.0f, 1.0f}) {
                    Vector2 away = Vector2(x, y) * drawing.size, edge = drawing.size * 0.5f;
                    // In a picture 480 wide, a brush from 220 to 260 leaves at the right edge,
                    // 240. Moved by -480 it covers -260 to -220 and comes in at the left; moved by
                    // 480 it would not be seen.
                    bool seen = low.x + away.x < edge.x && high.x + away.x > -edge.x && low.y + away.y < edge.y &&
                                high.y + away.y > -edge.y;
                    if ((x == 0 && y == 0) || !seen) continue;
                    brushes.push_back(origin);
                    brushes.back().at += away;
                }
        }
}

// Some rows of a picture that is being drawn.
struct Band {
    Vector2 size;      // of the whole picture, units
    float density;     // pixels to a unit
    int width, height; // of the whole picture, pixels
    int first, end;    // the rows
    std::vector<Color> colors = std::vector<Color>(size_t(width) * (end - first));

    Color& At(int x, int y) { return colors[size_t(y - first) * width + x]; }
    // The middle of a pixel, in units. Rows count downwards while y goes up: with a size of 64 and
    // a density of 2, pixel (0, 0) lies at (-31.75, 31.75).
    Vector2 Place(int x, int y) const {
        return Vector2((float(x) + 0.5f) / density - size.x / 2, size.y / 2 - (float(y) + 0.5f) / density);
    }

    void Draw(const std::vector<Brush>& brushes) {
        for (int y = first; y < end; ++y) {
            Color color;
            for (int x = 0; x < width; ++x) {
                // The ground takes its colour from the first brush, even where that brush doesn't
                // reach.
                if (!brushes.empty() && (x == 0 || !brushes[0].Level()))
                    color = brushes[0].ColorAt(brushes[0].Local(Place(x, y)));
                color.a = 0; // transparent pixels have a colour, too: it shows where pixels are blended
                At(x, y) = color;
            }
        }
        for (auto& brush : brushes) Paint(brush);
    }

    void Paint(const Brush& brush) {
        auto [low, high] = brush.Area();
        auto pixelAt = [&](float away, int count) {
            // Limited before the cast, since a float too large for an int has no defined result.
            return static_cast<int>(std::clamp(away * density, 0.0f, float(count)));
        };
        int left = pixelAt(low.x + size.x / 2 - 1, width), right = pixelAt(high.x + size.x / 2 + 2, width);
        int top = std::max(pixelAt(size.y / 2 - high.y - 1, height), first),
            bottom = std::min(pixelAt(size.y / 2 - low.y + 2, height), end);
        // In blocks: of most, one look tells that the shape covers all or nothing.
        constexpr int Block = 8;
        // A little more than half the diagonal of a block, 5.68 pixels against 5.66. No pixel of
        // the block is further from its middle, so its distance to the shape differs by no more
        // than this.
        float reach = Block * 0.71f / density, pixel = 1 / density;
        for (int blockY = top; blockY < bottom; blockY += Block)
            for (int blockX = left; blockX < right; blockX += Block) {
                auto middle = (Place(blockX, blockY) + Place(blockX + Block - 1, blockY + Block - 1)) * 0.5f;
                float distance = brush.Distance(brush.Local(middle));
                if (brush.Coverage(distance - reach, pixel) <= 0) continue;
                // If even the furthest pixel would be fully covered, the costly distance is
                // skipped for the whole block.
                bool whole = brush.Coverage(distance + reach, pixel) >= 1;
                for (int y = blockY; y < std::min(blockY + Block, bottom); ++y) {
                    Color color = brush.ColorAt(brush.Local(Place(blockX, y)));
                    for (int x = blockX; x < std::min(blockX + Block, right); ++x) {
                        auto local = brush.Local(Place(x, y));
                        float coverage = whole ? 1 : brush.Coverage(brush.Distance(local), pixel);
                        if (coverage <= 0) continue;
                        if (!brush.Level()) color = brush.ColorAt(local);
                        Blend(At(x, y), color, coverage, brush.shape.erase);
                    }
                }
            }
    }

    void WriteTo(Texture& texture) const {
        // Each band writes just its own rows, so the threads never touch the same bytes.
        auto* pixel = texture.Pixels() + size_t(first) * width * 4;
        for (Color32 bytes : colors) {
            pixel[0] = bytes.r, pixel[1] = bytes.g, pixel[2] = bytes.b, pixel[3] = bytes.a;
            pixel += 4;
        }
    }
};

} // namespace

void Drawing::DrawInto(Sprite& sprite, float density) const {
    int width = std::clamp(RoundToInt(size.x * density), 1, 4096),
        height = std::clamp(RoundToInt(size.y * density), 1, 4096);
    std::vector<Brush> brushes;
    // Each shape starts its own row of chance from the seed and its place in the list, so adding a
    // shape at the end leaves those before it as they were.
    for (size_t i = 0; i < shapes.size(); ++i)
        AddBrushes(brushes, shapes[i], *this,
                   {static_cast<uint32_t>(seed) * 7919u + static_cast<uint32_t>(i) * 104729u});

    // Somebody waits for it, so a large one is drawn in bands, side by side. They share nothing but what they read.
    auto texture = std::make_shared<Texture>(width, height);
    constexpr int LeastPixels = 1 << 16;
    // A picture of 128 by 128 gets one band, one of 1024 by 1024 up to 16, if there are that many
    // hardware threads. That number may be reported as 0, hence the inner maximum.
    int bands = std::clamp(width * height / LeastPixels, 1, std::max(int(std::thread::hardware_concurrency()), 1));
    auto draw = [&](int number) {
        // One band's end is the next one's first row, so none is missed or drawn twice: 1000 rows
        // in 3 bands are split at 333 and 666.
        Band band{size, density, width, height, height * number / bands, height * (number + 1) / bands};
        band.Draw(brushes);
        band.WriteTo(*texture);
    };
    std::vector<std::jthread> others;
    for (int band = 1; band < bands; ++band) others.emplace_back(draw, band);
    draw(0);
    // Clearing waits for the threads, which use the brushes and the texture through references. It
    // has to happen before the texture is handed on.
    others.clear(); // they have ended

    texture->Changed();
    sprite.texture = std::move(texture);
    sprite.area = {0, 0, float(width), float(height)};
    sprite.border = border * density;
    // Grows with the density, so that a higher one makes the sprite sharper and not larger: 64
    // units are 128 pixels at 200 to a unit, or 64 pixels at 100.
    sprite.pixelsPerUnit = 100 * density;
}

std::shared_ptr<Sprite> Drawing::Draw(float density) const {
    auto sprite = std::make_shared<Sprite>();
    DrawInto(*sprite, density);
    return sprite;
}

} // namespace platform

RECORD(platform::Shape)
RECORD(platform::Drawing)
