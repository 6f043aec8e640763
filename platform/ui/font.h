#pragma once
// The letters of all texts: one sans-serif family with Chinese, Latin and symbols.

#include "platform/ui/pages.h"

namespace platform::font {

// Distances in a font of size 1, as they are for every size. Also known without a display.
float Advance(char32_t letter, bool bold); // from this letter to the next
float Ascent();                            // of the line above its foot, the line's share of the gap included
float LineHeight();

// A letter's picture in pixels.
struct Glyph {
    pages::Part part;      // without texture for blanks
    int left = 0, top = 0; // of the picture, from the letter's foot point; up is positive
};
// `outline` is its thickness in pixels, 0 for the letter itself.
const Glyph& Get(char32_t letter, bool bold, int pixels, int outline);

void Reset();

} // namespace platform::font
