/*
 * Scrolls content inside its parent's rectangle by drag, wheel or a given position, and lets it
 * glide on after a drag. All of these go through SetOffset, which keeps the offset between zero
 * and the overhang. OnDrag adds up the distance moved, and OnFrame turns it into the speed of the
 * glide.
 */
#include "platform/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "platform/core/time.h"

namespace platform {
namespace {
Vector2 SizeOfParent(const RectTransform& content) {
    auto parent = content.transform()->parent();
    return parent && parent->rect() ? parent->rect()->size() : Vector2();
}
} // namespace

Vector2 ScrollView::Overhang() const {
    return content ? glm::max(content->size() - SizeOfParent(*content), Vector2(0)) : Vector2(0);
}

// Measured to the left and up, so that it runs from 0 to the overhang while the content is scrolled.
Vector2 ScrollView::Offset() const {
    auto at = Vector2(content->transform()->localPosition());
    auto shape = content->rect();
    auto outer = content->transform()->parent()->rect()->rect();
    return {outer.x - (at.x + shape.x), at.y + shape.y + shape.height - (outer.y + outer.height)};
}

void ScrollView::SetOffset(Vector2 offset) {
    auto limited = glm::clamp(offset, Vector2(0), Overhang());
    // Moves by the difference, so the content may have any anchors. To scroll right the content
    // goes left, hence the minus; an axis that is switched off stays put.
    auto change = limited - Offset();
    content->SetAnchoredPosition(content->anchoredPosition +
                                 Vector2(horizontal ? -change.x : 0, vertical ? change.y : 0));
}

Vector2 ScrollView::normalizedPosition() const {
    auto overhang = Overhang();
    if (!content || !content->transform()->parent() || !content->transform()->parent()->rect()) return {0, 1};
    auto offset = Offset();
    // The y is 1 at the top: with an overhang of 200 and an offset of 50 it is 0.75. Content that
    // fits counts as left and top.
    return {overhang.x > 0 ? std::clamp(offset.x / overhang.x, 0.0f, 1.0f) : 0,
            overhang.y > 0 ? std::clamp(1 - offset.y / overhang.y, 0.0f, 1.0f) : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    speed_ = {};
    if (content && content->transform()->parent() && content->transform()->parent()->rect())
        SetOffset(Overhang() * Vector2(position.x, 1 - position.y));
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    held_ = true;
    speed_ = moved_ = {};
    // Starts at the press, so the first OnDrag also covers the way to the drag threshold.
    last_ = ui::ScreenToLocal(rectTransform(), event.pressPosition).value_or(Vector2());
}

void ScrollView::OnDrag(const PointerEvent& event) {
    auto at = ui::ScreenToLocal(rectTransform(), event.position);
    if (!at || !content) return;
    auto before = Offset();
    SetOffset(before + Vector2(last_.x - at->x, at->y - last_.y));
    // Counts what the content really moved, so pulling against an end builds up no speed.
    moved_ += Offset() - before;
    last_ = *at;
}

void ScrollView::OnScroll(const PointerEvent& event) {
    constexpr float Step = 60; // units
    if (!content) return;
    speed_ = {};
    // A wheel step up lowers the offset, towards the top.
    SetOffset(Offset() + Vector2(event.delta.x, -event.delta.y) * Step);
}

void ScrollView::OnFrame() {
    float seconds = time::UnscaledDelta();
    if (!content || seconds <= 0) return;
    if (held_) {
        // Averages with the frames before: after three frames without movement a speed of 800 is
        // down to 100, so a pointer that rests before letting go hardly starts a glide.
        speed_ = speed_ * 0.5f + moved_ / seconds * 0.5f;
        moved_ = {};
        return;
    }
    constexpr float Slowest = 5, Decay = 0.05f; // units a second; what is left of the speed after a second
    if (Length(speed_) < Slowest) return;
    SetOffset(Offset() + speed_ * seconds);
    // The power makes the slowing independent of the frame rate: 500 becomes 25 after a second, in
    // however many frames.
    speed_ *= std::pow(Decay, seconds);
}

} // namespace platform

RECORD(platform::ScrollView)
