/*
 * Shows the weapon and part slots of the pack panel and handles taps and drops on them. A weapon
 * slot gives its item to both its cell and its drag icon, which reports the drop to OnDragEnd.
 * That only requests the move through PackCtrl and leaves the slot's own content as it is. A tap
 * on a filled slot opens a panel for its item, while a tap on an empty one switches the pack's
 * view and shows a hint.
 */
#include "ui/ui_equip_grid.h"

#include <fmt/format.h>

#include "app/data/item_tables.h"
#include "net/proto/records_generated.h"
#include "platform/scene/object.h"
#include "platform/ui/pointer_event.h"
#include "platform/ui/text.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "ui/item_cell.h"
#include "ui/tip_helper.h"
#include "ui/ui_dialog.h"
#include "ui/ui_drag_icon.h"
#include "ui/ui_item_grid.h"
#include "ui/ui_pack.h"

namespace Tessar {

void UIEquipGrid::Init(int index, bool isLocked) {
    gameObject()->SetName(fmt::format("EquipGrid_{}", index));
    Index = index;
    IsLocked = isLocked;
    _lockObj->SetActive(isLocked);
    equipPos->SetActive(index < 2);
    posText->text = index == 0 ? "主武器" : "副武器";
    weaponDrag->onEndDragEvent = {this, &UIEquipGrid::OnDragEnd};
    // Init leaves the slot empty, so SetEquipInfo has to come after it.
    RestInfo();
}

void UIEquipGrid::RestInfo() {
    PackageItem = nullptr;
    cell->Clear();
    cell->badge->SetActive(false);
    weaponDrag->InitDragIcon(nullptr);
}

void UIEquipGrid::SetEquipInfo(const std::shared_ptr<ItemVo>& item) {
    // An item without a config row counts as none and empties the slot.
    if (!item || !item->config) return RestInfo();
    PackageItem = item;
    cell->Show(*item);
    weaponDrag->InitDragIcon(item);
}

void UIEquipGrid::CheckRedPoint() {
    cell->badge->SetActive(PackageMgr::Instance().CheckWeaponAllReadPoint({PackageItem}));
}

void UIEquipGrid::OnClick() {
    auto pack = gameObject()->GetComponentInParent<UIPack>();
    if (IsLocked || weaponDrag->isDragging) return;
    if (PackageItem) return pack->ShowEquipInfo(PackageItem);
    pack->ShowPackItemByTag(ShowPackTag::Weapon);
    TipHelper::ShowTip("把武器拖到左边的装备栏即可装备", {1, 1, 1, 1});
}

void UIEquipGrid::OnDragEnd(const platform::PointerEvent& event) {
    if (!PackageItem || !event.over) return;
    using enum Proto::WeaponPosTypePo;
    // The source is the same in each move, this weapon in this slot; only the target differs.
    auto move = [this](Proto::WeaponPosTypePo type, int cell, int tagCell = -1) {
        PackCtrl::Instance().TosMoveWeapon(PackageItem->oid, Equip, Index, type, cell, tagCell);
    };
    auto slot = event.over->GetComponentInParent<UIEquipGrid>();
    auto grid = event.over->GetComponentInParent<UIItemGrid>();
    if (slot == this || (!slot && !grid)) return;
    if (slot && slot->IsLocked) return UIDialog::Show("装备栏未解锁");
    // One of the two is set here, and a slot goes before a grid cell.
    auto there = slot ? slot->PackageItem : grid->PackageItem;
    // Slot 0 must not become empty, so its weapon can only go to a place that holds something.
    if (!there && Index == 0) return TipHelper::ShowTip("主武器不能为空", {1, 1, 1, 1});
    if (slot) return move(Equip, slot->Index);
    // A weapon doesn't trade places with an item of another kind; such a drop is ignored.
    if (there && there->config->gType != ItemType::Weapon) return;
    // The item's own cellId is sent, as grid->Index counts the cells of the current view, which
    // may show one kind only.
    if (there) return move(Pack, there->cellId);
    // A view of one kind has cells of its own: the server finds a place, and the weapon is shown where it was dropped.
    bool all = gameObject()->GetComponentInParent<UIPack>()->PackTag == ShowPackTag::All;
    all ? move(Pack, grid->Index) : move(Pack, -1, grid->Index);
}

// ---- parts

void UIEquipPartIcon::UpdatePart(const std::shared_ptr<ItemVo>& part) {
    CurPart = part;
    if (part) cell->Show(*part);
    else cell->Clear();
    plus->SetActive(!part);
}

void UIEquipPartIcon::CheckRedPoint() {
    cell->badge->SetActive(PackageMgr::Instance().CheckPartRedPoint(CurPart.get()));
}

void UIEquipPartIcon::OnClick() {
    auto pack = gameObject()->GetComponentInParent<UIPack>();
    if (CurPart) return pack->UIPartSelectPanel->OpenPartSelectPanel(*this);
    pack->ShowPackItemByTag(ShowPackTag::Part);
    TipHelper::ShowTip("把组件拖到武器上即可装备", {1, 1, 1, 1});
}

} // namespace Tessar

RECORD(Tessar::UIEquipGrid)
RECORD(Tessar::UIEquipPartIcon)
