/*
 * Decides when a drag begins whether it scrolls the surrounding list or carries the item. scroll_
 * keeps that decision until the next drag: while it is set, all three handlers pass their events
 * on to the list. Otherwise dragObj follows the pointer, and onEndDragEvent reports where it was
 * let go.
 */
#include "ui/ui_drag_icon.h"

#include <cmath>

#include "platform/ui/canvas.h"
#include "platform/ui/scroll_view.h"
#include "services/item_vo.h"
#include "ui/item_cell.h"

namespace Tessar {

void UIDragIcon::InitDragIcon(std::shared_ptr<ItemVo> item) {
    item_ = std::move(item);
    // OnBeginDrag uses both without a check.
    SetEnabled(item_ && dragObj);
}

void UIDragIcon::OnBeginDrag(const platform::PointerEvent& event) {
    isDragging = true;
    auto way = event.position - event.pressPosition;
    constexpr float Steep = 2; // the weapon's places lie beside the list, but also further down
    // A way of (10, 25) scrolls, as 25 > 20; (10, 15) drags the item. Outside a ScrollView even a
    // steep drag carries the item.
    bool scrolls = std::abs(way.y) > Steep * std::abs(way.x);
    scroll_ = scrolls ? gameObject()->GetComponentInParent<platform::ScrollView>() : nullptr;
    if (scroll_) return scroll_->OnBeginDrag(event);
    draggedOid_ = item_->oid;
    dragObj->Show(*item_);
    dragObj->gameObject()->SetActive(true);
    OnDrag(event);
}

void UIDragIcon::OnDrag(const platform::PointerEvent& event) {
    if (scroll_) return scroll_->OnDrag(event);
    auto place = dragObj->transform();
    if (auto point = platform::ui::ScreenToLocal(place->parent()->rect(), event.position))
        place->SetLocalPosition({*point, 0});
}

void UIDragIcon::OnEndDrag(const platform::PointerEvent& event) {
    isDragging = false;
    if (scroll_) return scroll_->OnEndDrag(event);
    dragObj->gameObject()->SetActive(false);
    bool isSame = item_ && item_->oid == draggedOid_; // an answer may have put something else into the cell meanwhile
    if (!event.cancelled && isSame && onEndDragEvent) onEndDragEvent(event);
}

} // namespace Tessar

RECORD(Tessar::UIDragIcon)
