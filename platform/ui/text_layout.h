#pragma once
// Breaks a text into lines. Works without a display, and alike at every resolution.

#include <string_view>
#include <vector>

#include "platform/core/math.h"

namespace platform {

struct TextStyle {
    float size = 24; // height of a Chinese letter, in units of the canvas
    bool bold = false;
    bool marks = true; // <color=#ff8800>, <color=red>, <size=30>, <b>, each with its end </color>, </size>, </b>
    bool wrap = true;
    float lineSpacing = 1; // 1 is the font's own
    bool balanced = false; // lines of about the same length, so that no single letter is left below the others
    bool operator==(const TextStyle&) const = default;
};

struct TextLetter {
    char32_t letter;
    Vector2 foot; // where it stands, from the text's upper left corner; y goes up, so it is negative
    float advance, size;
    Color color; // of a colour mark; alpha -1: the text's own
    bool bold;
    int at; // its first byte in the text
};

struct TextLayout {
    std::vector<TextLetter> letters; // without those of marks
    struct Line {
        size_t first, end; // of the letters
        float width, top, height;
    };
    std::vector<Line> lines;
    Vector2 size{0}; // of all lines

    // Lines are as long as `width` allows; 0 or less breaks only where the text does.
    TextLayout(std::string_view text, const TextStyle& style, float width);
    TextLayout() = default;
};

// Without line breaks but the text's own.
Vector2 MeasureText(std::string_view text, const TextStyle& style = {});

// Takes the next letter off the text, which isn't empty. Broken UTF-8 gives the replacement letter.
char32_t TakeLetter(std::string_view& text);
size_t CountLetters(std::string_view text); // a Chinese one counts as one

} // namespace platform
