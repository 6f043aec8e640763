#include "platform/ui/font.h"

#include <SDL_ttf.h>
#include <algorithm>
#include <unordered_map>

#include "platform/core/log.h"

namespace platform::font {
namespace {

constexpr const char* Files[] = {"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
                                 "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"};
constexpr long Simplified = 2;   // these files hold a font for each country; this one draws the letters as in China
constexpr int MeasureSize = 200; // pixels: large enough for widths without visible rounding

// Each size needs a font object of its own, but all of them read the same file.
struct Face {
    bool tried = false;
    TTF_Font* measure = nullptr;
    TTF_Font* draw = nullptr;
    int drawSize = 0, drawOutline = 0;
    std::unordered_map<char32_t, float> advances;
};

Face faces[2]; // regular, bold; opening one takes a while, so they last as long as the program
std::unordered_map<uint64_t, Glyph> glyphs;

TTF_Font* Open(bool bold, int size) {
    static const int started = TTF_Init();
    if (started != 0) return nullptr;
    auto* font = TTF_OpenFontIndex(Files[bold], size, Simplified);
    if (!font) log::Error("no font for texts: {}", TTF_GetError());
    return font;
}

Face& GetFace(bool bold) {
    auto& face = faces[bold];
    if (!face.tried) face.measure = Open(bold, MeasureSize);
    face.tried = true;
    return face;
}

} // namespace

float Advance(char32_t letter, bool bold) {
    auto& face = GetFace(bold);
    auto [known, fresh] = face.advances.try_emplace(letter, 0.5f);
    int advance = 0;
    if (fresh && face.measure &&
        TTF_GlyphMetrics32(face.measure, letter, nullptr, nullptr, nullptr, nullptr, &advance) == 0)
        known->second = static_cast<float>(advance) / MeasureSize;
    return known->second;
}

// The font's own lines are far apart; these suit a screen.
float LineHeight() { return 1.25f; }
float Ascent() { return 1.0f; }

const Glyph& Get(char32_t letter, bool bold, int pixels, int outline) {
    auto& face = GetFace(bold);
    uint64_t key = uint64_t(letter) | uint64_t(bold) << 21 | uint64_t(pixels) << 22 | uint64_t(outline) << 40;
    auto [known, fresh] = glyphs.try_emplace(key);
    auto& glyph = known->second;
    if (!fresh || !face.measure) return glyph;

    if (!face.draw) face.draw = Open(bold, pixels);
    if (!face.draw) return glyph;
    if (face.drawSize != pixels) TTF_SetFontSize(face.draw, face.drawSize = pixels);
    if (face.drawOutline != outline) TTF_SetFontOutline(face.draw, face.drawOutline = outline);
    TTF_SetFontHinting(face.draw, TTF_HINTING_LIGHT_SUBPIXEL);
    int left = 0, top = 0;
    if (TTF_GlyphMetrics32(face.draw, letter, &left, nullptr, nullptr, &top, nullptr) != 0) return glyph;
    auto* picture = TTF_RenderGlyph32_Blended(face.draw, letter, {255, 255, 255, 255});
    if (!picture) return glyph; // a blank
    // The picture is as high as a line; only its inked part is kept.
    int x0 = picture->w, x1 = -1, y0 = picture->h, y1 = -1;
    auto alpha = [&](int x, int y) {
        return static_cast<const uint8_t*>(picture->pixels)[y * picture->pitch + x * 4 + 3];
    };
    for (int y = 0; y < picture->h; ++y)
        for (int x = 0; x < picture->w; ++x)
            if (alpha(x, y)) x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
    if (x1 >= x0) {
        glyph.part = pages::Take(x1 - x0 + 1, y1 - y0 + 1);
        glyph.left = x0 + std::min(left, 0) - outline;
        glyph.top = TTF_FontAscent(face.draw) - outline - y0;
        if (glyph.part.texture) {
            auto& texture = *glyph.part.texture;
            for (int y = y0; y <= y1; ++y)
                for (int x = x0; x <= x1; ++x) {
                    auto* pixel =
                        texture.Pixels() +
                        (size_t(glyph.part.y + y - y0) * size_t(texture.width()) + size_t(glyph.part.x + x - x0)) * 4;
                    pixel[0] = pixel[1] = pixel[2] = 255;
                    pixel[3] = alpha(x, y);
                }
            texture.Changed(glyph.part.x, glyph.part.y, glyph.part.width, glyph.part.height);
        }
    }
    SDL_FreeSurface(picture);
    return glyph;
}

void Reset() { glyphs.clear(); }

} // namespace platform::font
