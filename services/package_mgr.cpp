/*
 * Keeps the pack as an array of cells and the purse as four numbers, and passes changes on to the
 * UI and to registered handlers. Server items go straight into their cell through
 * UpdatePackageItem, while offline finds go through AddPackageItem, which picks a stack or a cell
 * itself. Both then refresh the red points and may start a tutorial step. The upgrade checks only
 * read: they add up the experience that the pack's materials would give, and ask CarriedWeapons
 * what the hero has. Space checks also depend on ItemHelper::underWay, which the constructor and
 * Clear empty.
 */
#include "services/package_mgr.h"

#include <algorithm>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_base.h"
#include "combat/weapons/weapon_ctrl.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/guide_manager.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "services/pack_ctrl.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

using utils::Debugger;

namespace {

// Built anew at each call, so it follows a change of hero or weapons. Without a hero or his weapon
// control the list is empty.
std::vector<PackageMgr::Item> WeaponsOfHero() {
    std::vector<PackageMgr::Item> items;
    auto* weapons = GameContext::hero ? GameContext::hero->WeaponCtrl.get() : nullptr;
    if (!weapons) return items;
    for (auto& weapon : weapons->GetWeaponList())
        if (weapon) items.push_back(weapon->itemVo);
    for (auto& weapon : weapons->GetPackWeapons())
        if (weapon) items.push_back(weapon->itemVo);
    return items;
}

} // namespace

// CarriedWeapons stores the function, not its result, so the manager can be made before there is a
// hero. The lists in ItemHelper outlive this object and are emptied here.
PackageMgr::PackageMgr() : gold(Game::Instance().config.initGold), CarriedWeapons(&WeaponsOfHero) {
    ItemHelper::underWay.clear();
    ItemHelper::goldUnderWay.clear();
}

// A change that names only gold = 50 leaves the other three alone, yet the main panel, if there is
// one, gets all four values.
void PackageMgr::SetPurse(const Purse& change) {
    gold = change.gold.value_or(gold);
    diamond = change.diamond.value_or(diamond);
    tzCoin = change.tzCoin.value_or(tzCoin);
    yzCoin = change.yzCoin.value_or(yzCoin);
    if (auto main = UI::Panel<UIMain>()) {
        main->UpdateGold(gold);
        main->UpdateDiamond(diamond);
        main->UpdateTzCoin(tzCoin);
        main->UpdateYzCoin(yzCoin);
    }
}

void PackageMgr::Set(Event& event, ItemEvent handler, bool clearOther) {
    if (clearOther) event.clear();
    event.push_back(std::move(handler));
}

void PackageMgr::Raise(const Event& event, const Item& item) {
    // Walks a copy, so a handler may register or clear handlers meanwhile without breaking the
    // loop; that takes effect at the next Raise.
    for (auto& handler : Event(event)) handler(item);
}

// Each item under way that isn't a drug lays claim to one empty cell. With 3 empty cells and 3
// weapons under way the pack counts as full, although FreeCell still finds a cell.
bool PackageMgr::PackageFull() const {
    auto needsCell = [](auto& item) { return item->config->gType != ItemType::Drug; };
    return std::ranges::count(playerPackageItems, nullptr) <= std::ranges::count_if(ItemHelper::underWay, needsCell);
}

int PackageMgr::FreeCell() const {
    auto empty = std::ranges::find(playerPackageItems, nullptr);
    return empty == playerPackageItems.end() ? -1 : static_cast<int>(empty - playerPackageItems.begin());
}

PackageMgr::Item PackageMgr::GetItemByOid(int oid) const {
    auto found = std::ranges::find_if(playerPackageItems, [=](auto& item) { return item && item->oid == oid; });
    return found == playerPackageItems.end() ? nullptr : *found;
}

// One above the highest oid in the pack, among the carried weapons and in the parts mounted on
// either. With 4 and 7 in the pack and a part 9 inside a weapon it gives 10; with no items at all,
// 1.
int PackageMgr::NewOid() const {
    int highest = 0;
    // A lambda can't name itself, so it is handed to itself to descend into the parts.
    auto look = [&](const std::vector<Item>& items, auto& self) -> void {
        for (auto& item : items) {
            if (!item) continue;
            highest = std::max(highest, item->oid);
            if (item->weapon) self(item->weapon->parts, self);
        }
    };
    look({playerPackageItems.begin(), playerPackageItems.end()}, look);
    look(CarriedWeapons(), look);
    return highest + 1;
}

// Adds up the numbers in the stacks, not the cells: stacks of 5 and 3 count as 8.
int PackageMgr::GetItemCountByType(int itemType) const {
    int count = 0;
    for (auto& item : playerPackageItems)
        if (item && item->config && item->config->gType == itemType) count += item->itemNum;
    return count;
}

// The item must not be null. A cell outside 0 to 99 is logged and leaves the pack, the handlers
// and the guide untouched.
void PackageMgr::UpdatePackageItem(const Item& itemVo) {
    if (itemVo->cellId < 0 || itemVo->cellId >= CellLimit) {
        Debugger::LogError("item {0} names cell {1}, which the pack lacks", itemVo->oid, itemVo->cellId);
        return;
    }
    playerPackageItems[itemVo->cellId] = itemVo;
    if (UI::Get(UI::UIPACK)) Raise(UpdateItemAction, itemVo);
    PackCtrl::Instance().SyncCheckRedPoint();
    GuideTo(*itemVo);
}

// Some items are the tutorial's cue, where they are found on its stage. A login brings what he had before.
void PackageMgr::GuideTo(const ItemVo& item) {
    if (!Game::Instance().config.needGuide || GameContext::curScene != SceneType::Guide) return;
    auto& guide = GuideManager::Instance();
    bool isPart = item.config && item.config->gType == ItemType::Part;
    // Once the OpenPackage step is done, a part no longer enters this branch and is tested against
    // the pet weapon below like other items.
    if (isPart && !guide.GetGuideStepState(GuideStep::OpenPackage)) {
        if (auto main = UI::Panel<UIMain>()) main->SetPackBtnState(true);
        guide.SetGuideState(GuideStep::PickUpPart);
        // The callback chains the next step, so InlayPart1 is shown only when the guide calls back
        // from OpenPackage.
        guide.ShowGuide(GuideStep::OpenPackage, nullptr,
                        [] { GuideManager::Instance().ShowGuide(GuideStep::InlayPart1); });
    } else if (item.itemId == GameConst::GuidePetWeaponId &&
               PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE) == 0 &&
               !guide.GetGuideStepState(GuideStep::EquipPet)) {
        UI::Open(UI::UIPACK);
        guide.ShowGuide(GuideStep::EquipPet);
    }
}

void PackageMgr::AddPackageItem(const Item& itemVo) {
    if (!itemVo || !itemVo->config) return;
    auto& row = *itemVo->config;
    Item result;
    // Stacks are tried before free cells, so a full pack still takes an item that fits onto one.
    // With numMax 5, a stack of 5 is passed over and a stack of 4 becomes 5.
    if (ItemHelper::Stacks(row)) {
        auto stack = std::ranges::find_if(playerPackageItems, [&](auto& item) {
            return item && item->config && item->config->id == row.id && item->itemNum < row.numMax;
        });
        if (stack != playerPackageItems.end()) {
            result = *stack;
            ++result->itemNum;
        }
    }
    // No stack took it, so it needs a cell of its own. If there is none, the player is told and no
    // handler runs.
    if (!result) {
        int cell = FreeCell();
        if (cell < 0) {
            UIDialog::Show("物品栏已满");
            return;
        }
        result = playerPackageItems[cell] = itemVo;
        result->cellId = cell;
    }
    UIHUDTip::Show("获得：" + row.name, platform::Color(1, 1, 1, 1), 20);
    // After stacking, the handlers get the item that lies in the cell, not the one that was passed
    // in.
    Raise(AddItemAction, result);
    PackCtrl::Instance().SyncCheckRedPoint();
    GuideTo(*result);
}

void PackageMgr::RemovePackageItemByOid(int oid) {
    auto found = std::ranges::find_if(playerPackageItems, [=](auto& item) { return item && item->oid == oid; });
    if (found == playerPackageItems.end()) return;
    if ((*found)->itemNum == 0) {
        UIDialog::Show("物品数量不足");
        return;
    }
    // The cell is emptied before the handlers run, unlike in RemovePackageItemByIndex. The
    // exchanged pointer keeps the item alive until they are done. A stack leaves as a whole.
    Raise(RemoveItemAction, std::exchange(*found, nullptr));
    PackCtrl::Instance().SyncCheckRedPoint();
}

// Handlers still find the item in its cell.
void PackageMgr::RemovePackageItemByIndex(int CellIndex) {
    // An index out of range is treated like an empty cell. The copy keeps the item alive even if a
    // handler empties the cell.
    Item item = CellIndex >= 0 && CellIndex < CellLimit ? playerPackageItems[CellIndex] : nullptr;
    if (!item) {
        Debugger::LogError("物品格子{0}不存在物品,请检查", CellIndex);
        return;
    }
    if (item->itemNum == 0) {
        UIDialog::Show("物品数量不足");
        return;
    }
    Raise(RemoveItemAction, item);
    playerPackageItems[CellIndex] = nullptr;
    PackCtrl::Instance().SyncCheckRedPoint();
}

// The oids are gathered first, so the loop doesn't depend on cells that handlers may change. An
// item whose number is 0 is refused by RemovePackageItemByOid and stays.
void PackageMgr::RemoveAll() {
    std::vector<int> oids;
    for (auto& item : playerPackageItems)
        if (item) oids.push_back(item->oid);
    for (int oid : oids) RemovePackageItemByOid(oid);
}

// Also drops what is under way. Each cell is empty before its handlers run, and the red points are
// checked once at the end.
void PackageMgr::Clear() {
    ItemHelper::underWay.clear();
    ItemHelper::goldUnderWay.clear();
    for (auto& cell : playerPackageItems)
        if (auto item = std::exchange(cell, nullptr)) Raise(RemoveItemAction, item);
    PackCtrl::Instance().SyncCheckRedPoint();
}

// An item is never material for itself, hence the comparison of oids. Either one lacking its
// config gives false.
bool PackageMgr::IsMaterial(const ItemVo& item, const ItemVo& upgraded) {
    auto kindOf = [](const ItemCo& weapon) { return DataLoader::Instance().GetWeapon(weapon.pType).get(); };
    return item.config && upgraded.config && item.oid != upgraded.oid &&
           ItemHelper::IsMaterial(*item.config, *upgraded.config, kindOf);
}

// Starts from the experience the item already has and adds addExp for each fitting cell up to
// bestQuality. With 20 of its own, 100 needed and materials of 50 and 30, the sum is 100, which is
// just enough.
bool PackageMgr::CanPayFor(const ItemVo& upgraded, int bestQuality) const {
    if (!upgraded.config || upgraded.config->nextLvId <= 0) return false; // it can't get better
    int exp = upgraded.GetItemComposeExp();
    for (auto& item : playerPackageItems)
        if (item && IsMaterial(*item, upgraded) && item->config->quality <= bestQuality) exp += item->config->addExp;
    return exp >= upgraded.config->lvUpExp;
}

// Only a weapon the hero carries qualifies, matched by oid. Materials above quality 3 are left
// out, so the hint doesn't count on the player giving up better ones.
bool PackageMgr::CheckWeaponCanUpgrade(const ItemVo& weaponVo) const {
    constexpr int BestToSpare = 3;
    auto carried = CarriedWeapons();
    return weaponVo.weapon &&
           std::ranges::any_of(carried, [&](auto& item) { return item && item->oid == weaponVo.oid; }) &&
           CanPayFor(weaponVo, BestToSpare);
}

// Takes a pointer because a weapon's part slot may be empty; null gives false. Parts accept
// materials up to quality 6, where weapons stop at 3.
bool PackageMgr::CheckPartRedPoint(const ItemVo* partVo) const {
    constexpr int Any = 6;
    return partVo && partVo->part && CanPayFor(*partVo, Any);
}

// Stops at the first hit. The parts are looked at even when the weapon itself can't be upgraded.
bool PackageMgr::CheckWeaponAllReadPoint(const std::vector<Item>& weaponVos) const {
    return std::ranges::any_of(weaponVos, [this](auto& weapon) {
        return weapon && (CheckWeaponCanUpgrade(*weapon) ||
                          (weapon->weapon && std::ranges::any_of(weapon->weapon->parts, [this](auto& part) {
                               return CheckPartRedPoint(part.get());
                           })));
    });
}

} // namespace Tessar
