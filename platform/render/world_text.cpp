/*
 * Draws a text as quads that lie along the view's own right and up axes, adding them to the draw
 * list. The layout is measured in pixels at a fixed letter size and kept between draws, and each
 * draw turns it into world units. Size and colours can therefore change without a new layout,
 * while a new text or boldness needs one.
 */
#include "platform/render/world_text.h"

#include "platform/render/draw_list.h"
#include "platform/scene/object.h"
#include "platform/ui/font.h"

namespace platform {

void WorldText::Draw(DrawList& list) {
    constexpr int Pixels = 48, Outline = 4; // of a letter's picture
    if (text.empty()) return;
    if (laidText_ != text || laidBold_ != bold) {
        layout_ = TextLayout(text, {.size = Pixels, .bold = bold}, 0);
        laidText_ = text;
        laidBold_ = bold;
    }
    // World units for one layout pixel: a size of 0.5 at scale 1 gives 0.5 / 48, about 0.0104.
    float scale = size * transform()->lossyScale().y / Pixels;
    auto right = list.view.right * scale, up = list.view.up * scale;
    auto middle = transform()->position();
    for (bool rim : {true, false}) // all rims lie under all letters
        for (auto& line : layout_.lines)
            for (size_t i = line.first; i < line.end; ++i) {
                auto& letter = layout_.letters[i];
                auto& glyph = font::Get(letter.letter, bold || letter.bold, Pixels, rim ? Outline : 0);
                if (!glyph.part.texture) continue;
                // A negative opacity marks a letter without a colour of its own.
                Color shade = rim ? outlineColor : letter.color.a < 0 ? color : letter.color;
                // Lets the rim fade together with the text's colour.
                shade.a *= rim ? color.a : 1;
                // Each line is centred by its own width, the whole block by its height.
                float left = letter.foot.x - line.width / 2 + float(glyph.left);
                float top = letter.foot.y + layout_.size.y / 2 + float(glyph.top);
                auto area = glyph.part.TextureArea();
                auto corner = [&](int x, int y) {
                    return BandVertex{middle + right * (left + float(x * glyph.part.width)) +
                                          up * (top - float(y * glyph.part.height)),
                                      {area.x + area.width * float(x), area.y + area.height * float(y)},
                                      shade};
                };
                list.AddQuad({corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)}, glyph.part.texture.get());
            }
}

} // namespace platform

RECORD(platform::WorldText)
