#pragma once

#include <memory>

#include "platform/core/delegate.h"
#include "platform/ui/pointer_event.h"

namespace platform {
class ScrollView;
}

namespace Tessar {

class ItemCell;
struct ItemVo;

// Lets the player drag an item out of its cell. In a list, a drag along the list moves that instead.
class UIDragIcon : public platform::Component,
                   public platform::BeginDragHandler,
                   public platform::DragHandler,
                   public platform::EndDragHandler {
public:
    platform::Ref<ItemCell> dragObj; // what follows the pointer, one for all cells
    platform::Delegate<void(const platform::PointerEvent&)> onEndDragEvent; // let go; event.over is where

    bool isDragging = false; // until it is let go: that is no click

    void InitDragIcon(std::shared_ptr<ItemVo> item); // from now on this one; null: there is nothing to drag

    void OnBeginDrag(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override;
    void OnEndDrag(const platform::PointerEvent& event) override;
    FIELDS_OF(UIDragIcon, platform::Component)

private:
    std::shared_ptr<ItemVo> item_;
    int draggedOid_ = 0;
    platform::Ref<platform::ScrollView> scroll_; // takes this drag
};

} // namespace Tessar
