#pragma once

#include "platform/ui/text.h"

namespace platform {

// Makes its object as wide as the words of its text, or of one below it.
//
//     {"name": "Tag", "FitText": {"text": "Words", "padding": 12}, "Image": {...},
//      "children": [{"name": "Words", "Text": {}}]}
class FitText : public CanvasPart {
public:
    Ref<Text> text;     // none: the object's own
    float padding = 0;  // units, at both ends
    float minWidth = 0; // units
    bool tall = false;  // instead as tall as its lines, in its own width: for what is scrolled

    void Fit();
    void OnEnable() override { Fit(); }
    void OnLateFrame() override { Fit(); }
    FIELDS_OF(FitText, CanvasPart, text, padding, minWidth, tall)

private:
    std::string measured_; // and how wide it is
    TextStyle style_{.size = -1};
    float width_ = 0;
};

} // namespace platform
