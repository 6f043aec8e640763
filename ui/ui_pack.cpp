/*
 * Shows the hero's weapons and the contents of the pack, and keeps the cells in step with the item
 * events of PackageMgr. OnCreate builds the grids once and registers for these events; Open reads
 * the weapon slots anew. The cells have two layouts, chosen by PackTag: with everything shown, a
 * cell's number is the item's place in the pack, while a tab for one type packs its items together
 * from the first cell. The methods that place or remove items depend on which one is in force.
 */
#include "ui/ui_pack.h"

#include <algorithm>
#include <fmt/format.h>

#include "app/data/item_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_ctrl.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/scroll_view.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "ui/item_cell.h"
#include "ui/ui.h"
#include "ui/ui_drag_icon.h"
#include "ui/ui_equip_grid.h"
#include "ui/ui_item_grid.h"
#include "units/player.h"

namespace Tessar {

namespace {

// What a tab shows; 0 for everything.
int TypeOf(ShowPackTag tag) {
    switch (tag) {
    case ShowPackTag::Weapon: return ItemType::Weapon;
    case ShowPackTag::Part: return ItemType::Part;
    case ShowPackTag::Other: return ItemType::Drug;
    default: return 0;
    }
}

bool Same(const std::shared_ptr<ItemVo>& a, const std::shared_ptr<ItemVo>& b) { // offline items have no number
    // Offline items have the number 0, so without the test for it two different ones would count
    // as the same. They match just as the same object.
    return a == b || (a && b && a->oid && a->oid == b->oid);
}

} // namespace

void UIPack::OnCreate() {
    constexpr int Slots = WeaponCtrl::WeaponNum + WeaponCtrl::PackWeaponNum;
    equipGridRoot->SetCount(Slots);
    for (int slot = 0; slot < Slots; ++slot) {
        // The place in UIEquipGrids equals the slot number, and ShowSlot relies on that to find
        // the weapon.
        auto grid = UIEquipGrids.emplace_back(equipGridRoot->At<UIEquipGrid>(slot));
        grid->weaponDrag->dragObj = dragObj;
        grid->Init(slot, slot >= WeaponCtrl::OpenSlots);
    }
    // A grid is made for every possible cell, because SyncItemMap and UpdateItem go straight to a
    // cell by its number.
    itemGridRoot->SetCount(PackageMgr::CellLimit);
    for (int cell = 0; cell < PackageMgr::CellLimit; ++cell) {
        auto grid = UIItemGrids.emplace_back(itemGridRoot->At<UIItemGrid>(cell));
        grid->gameObject()->SetName(fmt::format("ItemGrid_{}", cell));
        grid->Index = cell;
        grid->uiItemIcon->dragObj = dragObj;
    }
    tabs.Listen({this, &UIPack::OnTab});
    auto& pack = PackageMgr::Instance();
    // Registered here and not in Open, so that the cells follow changes while the pack is closed.
    // Open counts on this.
    pack.SetAddItemEvent({this, &UIPack::AddItem}, false);
    pack.SetRemoveItemEvent({this, &UIPack::RemoveItem}, false);
    pack.SetUpdateItemEvent({this, &UIPack::UpdateItem}, false);
}

void UIPack::Open() {
    UIBehaviour::Open();
    for (auto& grid : UIEquipGrids) ShowSlot(grid->Index);
    // Has to follow the loop above, which brings the first slot up to date.
    if (UIEquipGrids[0]->PackageItem) ShowEquipInfo(UIEquipGrids[0]->PackageItem);
    // Does nothing if this tab was the last one shown; the item events have kept its cells
    // current.
    ShowPackItemByTag(ShowPackTag::All);
    itemScrollRect->SetNormalizedPosition({0, 1});
    CheckRedPoint();
}

void UIPack::Close() {
    // Read before the base class closes the panel, as a Close of a pack that is not open must not
    // set off the farewell.
    bool wasOpen = IsOpen();
    ItemInfoPanel->HideInfoPanel();
    UIPartSelectPanel->CloseSelectPanel();
    UIPartUpgradePanel->Hide();
    UIBehaviour::Close();

    // The tutorial goes on once the pet is equipped, but not again for a pack that was opened on the way home.
    auto& guide = GuideManager::Instance();
    bool inTutorial = Game::Instance().config.needGuide && GameContext::curScene == SceneType::Guide;
    if (!wasOpen || !inTutorial || !guide.GetGuideStepState(GuideStep::EquipPet) ||
        guide.GetGuideStepState(GuideStep::BackToHall))
        return;
    constexpr int Farewell = 1017;
    UI::OpenMask(
        [] { TimeLineManager::Instance().PlayTimeLine(Farewell, true, true, nullptr, true, TimeLineAudioCtrl::Stop); });
}

// ---- cells

void UIPack::ShowPackItemByTag(ShowPackTag packTag) {
    if (packTag == PackTag) return;
    // Set before the tab is selected: should the selection lead back here, the check above ends
    // it.
    PackTag = packTag;
    // The buttons count from 0 and the tags from 1, so the tag with value 2 is button 1.
    tabs.Select(static_cast<int>(packTag) - 1);
    if (int type = TypeOf(packTag)) SyncItemByTag(type);
    else SyncItemMap();
}

void UIPack::SyncItemMap() {
    auto& items = PackageMgr::Instance().playerPackageItems;
    for (size_t cell = 0; cell < items.size(); ++cell) UIItemGrids[cell]->SetItem(items[cell]);
}

void UIPack::SyncItemByTag(int targetType) {
    // Cleared first, as the matches move together: weapons in places 2 and 7 of the pack appear in
    // cells 0 and 1, and the cells behind them must not keep older items.
    for (auto& grid : UIItemGrids) grid->ResetItemGrid();
    size_t cell = 0;
    for (auto& item : PackageMgr::Instance().playerPackageItems)
        if (item && item->config && item->config->gType == targetType) UIItemGrids[cell++]->SetItem(item);
}

void UIPack::ArrangePack() {
    // Under another tab the cells do not stand for places in the pack, so the request is not sent.
    if (PackTag == ShowPackTag::All) PackCtrl::Instance().TosArrangePack();
}

void UIPack::AddItem(const std::shared_ptr<ItemVo>& item) { UpdateItem(item); }

// Where it is shown already, else in the wanted cell, else in the first free one.
void UIPack::PlaceItem(const std::shared_ptr<ItemVo>& item, int wanted) {
    auto isFree = [](auto& grid) { return !grid->PackageItem; };
    auto cell = std::ranges::find_if(UIItemGrids, [&](auto& grid) { return Same(grid->PackageItem, item); });
    // The range is tested before the cell is looked at, so -1 or a number past the end just means
    // no wish. If the wanted cell is taken, the search for a free one follows; with none free, the
    // item is not shown.
    if (cell == UIItemGrids.end() && wanted >= 0 && wanted < PackageMgr::CellLimit &&
        isFree(UIItemGrids[size_t(wanted)]))
        cell = UIItemGrids.begin() + wanted;
    if (cell == UIItemGrids.end()) cell = std::ranges::find_if(UIItemGrids, isFree);
    if (cell != UIItemGrids.end()) (*cell)->SetItem(item);
}

void UIPack::RemoveItem(const std::shared_ptr<ItemVo>& item) {
    // Looks for the item itself, since under a tab for one type its cellId does not tell the cell.
    // The gap stays until the cells are filled anew.
    auto shown = std::ranges::find_if(UIItemGrids, [&](auto& grid) { return Same(grid->PackageItem, item); });
    if (shown != UIItemGrids.end()) (*shown)->ResetItemGrid();
    CheckRedPoint();
}

void UIPack::UpdateItem(const std::shared_ptr<ItemVo>& item) {
    if (int type = TypeOf(PackTag)) {
        // What has a view of its own is shown there. Keys and gifts, which have none, come up wherever the player is.
        int kind = item->config ? item->config->gType : 0;
        // Under the weapon tab a changed part is skipped, and its red point with it, while an item
        // of a type without a tab is placed among the weapons.
        bool hasView = kind == ItemType::Weapon || kind == ItemType::Part || kind == ItemType::Drug;
        if (hasView && kind != type) return;
        PlaceItem(item, PackageMgr::Instance().targetDragCellIndex);
    } else {
        // With everything shown, the item's own number decides the cell. A number outside the
        // grids throws.
        UIItemGrids.at(static_cast<size_t>(item->cellId))->SetItem(item);
    }
    CheckRedPoint();
}

// ---- weapons

void UIPack::ShowSlot(int slot) {
    auto hero = GameContext::hero;
    if (slot < 0 || slot >= static_cast<int>(UIEquipGrids.size())) return;
    // Without a hero the slot is given null.
    UIEquipGrids[static_cast<size_t>(slot)]->SetEquipInfo(hero ? hero->WeaponCtrl->ItemAt(slot) : nullptr);
}

void UIPack::ShowEquipInfo(const std::shared_ptr<ItemVo>& equipItem) {
    if (equipItem) ItemInfoPanel->ShowEquipInfo(equipItem);
}

void UIPack::CheckRedPoint() {
    for (auto& grid : UIEquipGrids) grid->CheckRedPoint();
    ItemInfoPanel->CheckRedPoint();
    PackCtrl::Instance().SyncCheckRedPoint();
}

} // namespace Tessar

RECORD(Tessar::UIPack)
