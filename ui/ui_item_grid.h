#pragma once

#include <memory>

#include "platform/scene/component.h"

namespace platform {
struct PointerEvent;
}

namespace Tessar {

class ItemCell;
class UIDragIcon;
class UIEquipPartIcon;
struct ItemVo;

enum class ItemShowType {
    Pack,  // to be clicked and dragged
    Award, // only to be seen
};
ENUM_NAMES(ItemShowType, Pack, Award)

// A cell that shows an item, in the pack and wherever something is won or sold.
class UIItemGrid : public platform::Component {
public:
    ItemShowType showType = ItemShowType::Pack;
    platform::Ref<ItemCell> cell;
    platform::Ref<UIDragIcon> uiItemIcon; // none where nothing is dragged
    int Index = 0;                        // among its siblings
    std::shared_ptr<ItemVo> PackageItem;  // null when it is empty

    void SetItem(const std::shared_ptr<ItemVo>& item);
    void ResetItemGrid();

    void OnCreate() override;
    void OnClick();
    FIELDS_OF(UIItemGrid, platform::Component, showType, cell, uiItemIcon)
    METHODS(UIItemGrid, OnClick)

private:
    void OnEndDrag(const platform::PointerEvent& event);
    void OnWeaponDragEnd(const platform::PointerEvent& event);
    void OnPartDragEnd(const platform::PointerEvent& event);
    void OfferInlay(const UIEquipPartIcon& slot); // in place of what it holds
};

} // namespace Tessar
