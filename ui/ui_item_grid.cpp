/*
 * Shows one item in a cell and answers clicks and drops. SetItem and ResetItemGrid decide what
 * PackageItem holds, and the other methods act on that. A weapon let go on an equipment slot is
 * sent to PackCtrl at once, a part let go on a weapon's info panel only after a question. The drop
 * itself leaves the cell as it is.
 */
#include "ui/ui_item_grid.h"

#include <algorithm>
#include <fmt/format.h>

#include "app/data/item_tables.h"
#include "combat/weapons/part.h"
#include "net/proto/records_generated.h"
#include "platform/scene/object.h"
#include "platform/ui/pointer_event.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "ui/item_cell.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_copy.h"
#include "ui/ui_dialog.h"
#include "ui/ui_drag_icon.h"
#include "ui/ui_equip_grid.h"
#include "ui/ui_pack.h"

namespace Tessar {

using Proto::WeaponPosTypePo;

void UIItemGrid::OnCreate() {
    if (uiItemIcon) uiItemIcon->onEndDragEvent = {this, &UIItemGrid::OnEndDrag};
    // An item may have been set before this runs, and it must not be wiped.
    if (!PackageItem) ResetItemGrid();
}

void UIItemGrid::ResetItemGrid() {
    PackageItem = nullptr;
    cell->Clear();
    if (uiItemIcon) uiItemIcon->InitDragIcon(nullptr);
}

void UIItemGrid::SetItem(const std::shared_ptr<ItemVo>& item) {
    // An item without its table row can't be shown, so it empties the cell like null does.
    if (!item || !item->config) return ResetItemGrid();
    constexpr int MostShown = 9999;
    PackageItem = item;
    cell->Show(*item);
    if (showType == ItemShowType::Award) {
        int kind = item->config->gType;
        // Gifts and charges show no number, however many there are; other things show one from 2
        // on.
        bool isCounted = item->itemNum > 1 && kind != ItemType::Gift && kind != ItemType::Charge;
        cell->ShowCount(isCounted ? std::to_string(item->itemNum) : "");
        cell->grade->gameObject()->SetActive(false);
        return;
    }
    // 9999 still shows in full, 10000 becomes "9999..".
    cell->ShowCount(item->itemNum > MostShown ? "9999.." : std::to_string(item->itemNum));
    if (uiItemIcon) uiItemIcon->InitDragIcon(item);
}

void UIItemGrid::OnClick() {
    auto pack = gameObject()->GetComponentInParent<UIPack>();
    // The same cell ignores clicks outside a UIPack, and inside one while its icon is being
    // dragged.
    if (!PackageItem || !pack || (uiItemIcon && uiItemIcon->isDragging)) return;
    switch (PackageItem->config->gType) {
    case ItemType::Key:
        if (auto copy = UI::Panel<UICopy>(); copy && copy->IsOpen()) copy->UpdateKey(PackageItem);
        break;
    case ItemType::Part: pack->UIPartSelectPanel->OpenPartSelectPanel(*this); break;
    case ItemType::Weapon: {
        pack->ShowEquipInfo(PackageItem);
        auto isFree = [](auto& slot) { return !slot->IsLocked && !slot->PackageItem; };
        // The advice to drag the weapon over helps only while an unlocked slot is empty.
        if (std::ranges::any_of(pack->UIEquipGrids, isFree))
            TipHelper::ShowTip("把武器拖到左边的装备栏即可装备", {1, 1, 1, 1});
        break;
    }
    }
}

// ---- let go somewhere

void UIItemGrid::OnEndDrag(const platform::PointerEvent& event) {
    if (!PackageItem || !event.over) return;
    if (PackageItem->config->gType == ItemType::Weapon) OnWeaponDragEnd(event);
    if (PackageItem->config->gType == ItemType::Part) OnPartDragEnd(event);
}

void UIItemGrid::OnWeaponDragEnd(const platform::PointerEvent& event) {
    auto slot = event.over->GetComponentInParent<UIEquipGrid>();
    if (!slot) return;
    if (slot->IsLocked) return UIDialog::Show("装备栏未解锁");
    PackCtrl::Instance().TosMoveWeapon(PackageItem->oid, WeaponPosTypePo::Pack, PackageItem->cellId,
                                       WeaponPosTypePo::Equip, slot->Index, -1);
}

namespace {

platform::Action Inlay(const ItemVo& part, const UIEquipPartIcon& slot) {
    // Copies the ids, because the dialog keeps this action for later, when the references to part
    // and slot may no longer hold.
    return [part = part.oid, weapon = slot.Owner->oid, index = slot.indexInOnwer] {
        PackCtrl::Instance().TosInlayPart(part, weapon, index);
    };
}

} // namespace

// Inlay only builds the action here; nothing is sent before the dialog runs it.
void UIItemGrid::OfferInlay(const UIEquipPartIcon& slot) {
    auto& name = PackageItem->config->name;
    auto question = slot.CurPart ? fmt::format("是否将组件{}替换为{}组件", slot.CurPart->config->name, name)
                                 : "是否装备组件" + name;
    UIDialog::Show(question, Inlay(*PackageItem, slot), {}, true);
}

// On a weapon's picture it finds its own place. A weapon takes one part of each kind.
void UIItemGrid::OnPartDragEnd(const platform::PointerEvent& event) {
    auto info = event.over->GetComponentInParent<UIPackInfoPanel>();
    if (!info || !info->showItemVo) return;
    if (!PartHelper::Fits(PackageItem->itemId, info->showItemVo->itemId))
        return UIDialog::Show(info->showItemVo->config->name + "用不上" + PackageItem->config->name);
    auto& slots = info->EquipPartIcons;
    auto open = [](auto& slot) { return slot->gameObject()->activeSelf(); };
    // Three choices in this order: the slot that already holds the kind, the slot under the
    // pointer, the first free one. A part dropped on slot 0 while slot 2 holds its kind is thus
    // offered for slot 2, or the weapon would get two of that kind.
    auto target = std::ranges::find_if(slots, [&](auto& slot) {
        return open(slot) && slot->CurPart && slot->CurPart->config &&
               slot->CurPart->config->pType == PackageItem->config->pType;
    });
    if (target != slots.end()) return OfferInlay(**target);
    // This slot may hold a part of another kind; OfferInlay then asks about replacing it.
    if (auto chosen = event.over->GetComponentInParent<UIEquipPartIcon>()) return OfferInlay(*chosen);
    // Slots whose object is hidden don't count as free.
    target = std::ranges::find_if(slots, [&](auto& slot) { return open(slot) && !slot->CurPart; });
    if (target != slots.end()) OfferInlay(**target);
    else UIDialog::Show("组件已经镶满");
}

} // namespace Tessar

RECORD(Tessar::UIItemGrid)
