/*
 * Finds the pixel at which a finger would meet a widget: the middle of its rectangle, confirmed by
 * a hit test.
 */
#include "platform/ui/touch_point.h"

#include "platform/scene/object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"

namespace platform::ui {

std::optional<Vector2> MiddleOf(Ref<Transform> widget) {
    auto* rect = widget ? widget->rect() : nullptr;
    if (!rect) return std::nullopt;
    auto area = rect->rect();
    return LocalToScreen(rect, {area.x + area.width / 2, area.y + area.height / 2});
}

std::optional<Vector2> TouchPoint(Ref<Transform> widget) {
    auto middle = MiddleOf(widget);
    auto hit = middle ? HitTest(*middle) : nullptr;
    // A hit further down the widget's own tree counts; anything else that is met there gives
    // nothing.
    return hit && hit->transform()->IsChildOf(widget) ? middle : std::nullopt;
}

} // namespace platform::ui
