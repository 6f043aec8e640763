#pragma once

#include "platform/ui/canvas.h"
#include "platform/ui/text_anchor.h"
#include "platform/ui/text_layout.h"

namespace platform {

// Written words. Change any field at any time; the letters are placed anew when they are next needed.
class Text : public Graphic {
public:
    Text() { takesPointer = false; } // what it stands on does, unless it says otherwise
    std::string text;
    float fontSize = 24; // height of a Chinese letter, in units
    TextAnchor align = TextAnchor::MiddleCenter;
    bool bold = false;
    bool marks = true; // "<color=#ff8800>", "<size=30>" and "<b>" are marks; see text_layout.h
    bool wrap = true;  // lines break at the rectangle's width
    float lineSpacing = 1;
    bool bestFit = false; // the largest size that fits the rectangle, between the next two
    float minSize = 10, maxSize = 40;
    float outline = 0; // thickness of a rim around the letters, for texts over the world
    Color outlineColor{0, 0, 0, 0.8f};

    Vector2 TextSize() const; // as it is shown, in units

    const TextLayout& Layout() const;
    void Draw(Painter& painter) const override;
    FIELDS_OF(Text, Graphic, text, fontSize, align, bold, marks, wrap, lineSpacing, bestFit, minSize, maxSize, outline,
              outlineColor)

private:
    TextStyle Style() const;
    // What the letters were last placed for.
    mutable std::string laidText_;
    mutable TextStyle laidStyle_{.size = -1};
    mutable Vector2 laidSize_{0};
    mutable TextLayout layout_;
};

// Draws laid-out letters into a rectangle, in units as seen from the object's pivot.
struct TextRim {
    float thickness = 0;
    Color color;
};
void DrawLetters(Painter& painter, const TextLayout& layout, const Rect& area, TextAnchor align, const Color& color,
                 const TextRim& rim = {});

} // namespace platform
