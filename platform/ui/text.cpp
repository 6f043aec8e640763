/*
 * Places the words of a Text and draws them. Layout keeps the last arrangement and makes a new one
 * when the text, its style or the size of its rectangle has changed. Draw passes it to
 * DrawLetters, which sets each line by the anchor and lets a Pen draw the letters, with the rims
 * in a pass of their own. All of this counts in units until the Pen turns a letter's foot and size
 * into pixels.
 */
#include "platform/ui/text.h"

#include <algorithm>
#include <cmath>

#include "platform/assets/palette.h"
#include "platform/ui/font.h"
#include "platform/ui/painter.h"

namespace platform {

TextStyle Text::Style() const {
    bool centred =
        align == TextAnchor::UpperCenter || align == TextAnchor::MiddleCenter || align == TextAnchor::LowerCenter;
    return {
        .size = fontSize, .bold = bold, .marks = marks, .wrap = wrap, .lineSpacing = lineSpacing, .balanced = centred};
}

const TextLayout& Text::Layout() const {
    auto area = rectTransform()->size();
    auto style = Style();
    // Limits of 10 and 40 give about -40.01; being negative, it can't be taken for a positive font
    // size.
    if (bestFit) style.size = -maxSize - minSize / 1024; // stands for both limits
    if (laidText_ == text && laidStyle_ == style && laidSize_ == area) return layout_;
    laidText_ = text;
    laidStyle_ = style;
    laidSize_ = area;
    if (!bestFit) return layout_ = TextLayout(text, style, area.x);
    // Goes down by whole units and ends at minSize itself: from 12.5 to 10 it tries 12.5, 11.5,
    // 10.5 and 10. The smallest is taken even when it doesn't fit.
    for (style.size = maxSize;; style.size = std::max(style.size - 1, minSize)) {
        layout_ = TextLayout(text, style, area.x);
        if (style.size <= minSize || (layout_.size.x <= area.x + 0.01f && layout_.size.y <= area.y + 0.01f))
            return layout_;
    }
}

Vector2 Text::TextSize() const { return Layout().size; }

namespace {

// Letters are drawn at whole pixel sizes, the larger ones at few of them, so that a growing text doesn't need new
// pictures at each step.
int DrawnSize(float pixels) {
    if (pixels <= 48) return std::max(RoundToInt(pixels), 4);
    // Eight steps for each doubling: 100 pixels become 2^(53/8), about 98.7, and so 99. The Pen
    // stretches the picture by what is missing.
    float step = std::exp2(std::round(std::log2(pixels) * 8) / 8);
    return std::min(RoundToInt(step), 256);
}

struct Pen {
    Painter& painter;
    Vector2 right, up; // unit vectors on the screen
    bool upright;      // then letters lie on whole pixels, which keeps them sharp

    void Draw(const TextLetter& letter, Vector2 foot, int outline, const Color& color) const {
        float pixels = letter.size * painter.Scale();
        int size = DrawnSize(pixels);
        auto& glyph = font::Get(letter.letter, letter.bold, size, outline);
        if (!glyph.part.texture) return;
        float scale = pixels / static_cast<float>(size);
        auto origin = painter.map(foot);
        // A picture less than 4% off is shown at its own size, from a whole pixel on. At 50 pixels
        // the picture of 49 isn't stretched by 1.02, which would blur it; at 300 the one of 256 is
        // stretched by 1.17.
        if (upright && std::abs(scale - 1) < 0.04f) {
            scale = 1;
            origin = glm::floor(origin + 0.5f);
        }
        auto x = static_cast<float>(glyph.left) * scale, y = static_cast<float>(glyph.top) * scale;
        auto width = static_cast<float>(glyph.part.width) * scale,
             height = static_cast<float>(glyph.part.height) * scale;
        auto corner = [&](float dx, float dy) { return origin + right * (x + dx) + up * (y + dy); };
        painter.PixelQuad(glyph.part.texture,
                          {corner(0, -height), corner(0, 0), corner(width, 0), corner(width, -height)},
                          glyph.part.TextureArea(), color);
    }
};

} // namespace

void DrawLetters(Painter& painter, const TextLayout& layout, const Rect& area, TextAnchor align, const Color& color,
                 const TextRim& rim) {
    // Relies on the order of TextAnchor, three to a row: LowerCenter is 7, so its column is 0.5
    // and its row 1.
    auto column = static_cast<float>(static_cast<int>(align) % 3) / 2,
         row = static_cast<float>(static_cast<int>(align) / 3) / 2;
    // A text of 40 in an area of 100 begins 30 below the upper edge in the middle row. One that is
    // too tall sticks out above and below alike.
    float top = area.y + area.height - (area.height - layout.size.y) * row;
    float slack = rim.thickness + layout.size.x; // lines without breaks stick out
    if (!painter.Shows({area.x - slack, top - layout.size.y, area.width + 2 * slack, layout.size.y})) return;

    bool upright = std::abs(painter.map.right.y) < 1e-4f && painter.map.right.x > 0;
    Pen pen{painter, Normalize(painter.map.right), Normalize(painter.map.up), upright};
    // A rim that is asked for is at least one pixel thick, however small the text is shown.
    int thickness = rim.thickness > 0 ? std::max(RoundToInt(rim.thickness * painter.Scale()), 1) : 0;
    for (int pass = thickness ? 0 : 1; pass < 2; ++pass) { // all rims lie under all letters
        for (auto& line : layout.lines) {
            // Each line is set by its own width, so centred lines of different lengths share their
            // middle.
            Vector2 corner{area.x + (area.width - line.width) * column, top};
            for (size_t i = line.first; i < line.end; ++i) {
                auto& letter = layout.letters[i];
                Color shade = palette::Readable(letter.color.a < 0 ? color : letter.color);
                if (letter.color.a >= 0) shade.a *= color.a; // marked letters fade with the others
                // The rim takes on its letter's alpha, so both fade together.
                if (pass == 0) shade = {rim.color.r, rim.color.g, rim.color.b, rim.color.a * shade.a};
                pen.Draw(letter, corner + letter.foot, pass == 0 ? thickness : 0, shade);
            }
        }
    }
}

void Text::Draw(Painter& painter) const {
    // Leaves before Layout, so a text that can't be seen isn't arranged either.
    if (text.empty() || color.a <= 0 || painter.Scale() <= 0) return;
    DrawLetters(painter, Layout(), painter.area, align, color, {outline, outlineColor});
}

} // namespace platform

RECORD(platform::Text)
