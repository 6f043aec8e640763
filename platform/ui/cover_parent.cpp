/*
 * Sizes the object from its Image's native size and its parent's rectangle, again in each late
 * frame.
 */
#include "platform/ui/cover_parent.h"

#include <algorithm>

#include "platform/scene/object.h"

namespace platform {

void CoverParent::Fit() {
    auto image = gameObject()->GetComponent<Image>();
    auto parent = transform()->parent();
    auto picture = image ? image->NativeSize() : Vector2();
    if (!parent || !parent->rect() || picture.x <= 0 || picture.y <= 0) return;
    auto room = parent->rect()->size();
    // Picture 200 by 100, room 300 by 300: the larger ratio, 3, gives 600 by 300.
    auto size = picture * std::max(room.x / picture.x, room.y / picture.y);
    if (size != rectTransform()->size()) rectTransform()->SetSize(size);
}

} // namespace platform

RECORD(platform::CoverParent)
