/*
 * Measures a text and sets its object's width, or its height when `tall`, writing a size only when
 * it differs and measuring the width anew only when words or style have changed.
 */
#include "platform/ui/fit_text.h"

#include <algorithm>
#include <cmath>

#include "platform/scene/object.h"

namespace platform {

void FitText::Fit() {
    auto words = text ? text : gameObject()->GetComponent<Text>();
    if (!words) return;
    if (tall) {
        float height = std::ceil(words->TextSize().y) + 2 * padding;
        if (height != rectTransform()->size().y) rectTransform()->SetSize({rectTransform()->size().x, height});
        return;
    }
    TextStyle style{
        .size = words->fontSize, .bold = words->bold, .marks = words->marks, .lineSpacing = words->lineSpacing};
    if (words->text != measured_ || style != style_) {
        measured_ = words->text;
        style_ = style;
        width_ = MeasureText(words->text, style).x;
    }
    auto rect = rectTransform();
    // Rounded up before the padding is added: 80.3 with padding 12 gives 81 + 24 = 105.
    float width = std::max(std::ceil(width_) + 2 * padding, minWidth);
    if (width != rect->size().x) rect->SetSize({width, rect->size().y});
}

} // namespace platform

RECORD(platform::FitText)
