/*
 * Checks how the pack stores, stacks and removes items, whom it tells about it, and when it hints
 * at upgrades. The fixture writes small item tables, and the tests make items from their ids.
 * Items come in by two ways: AddPackageItem finds a cell itself, while UpdatePackageItem uses the
 * cell that the item names. Results are read from the cells, from the event handlers, from the
 * captured log and from dialogs that came up.
 */
#include "services/package_mgr.h"

#include <gmock/gmock.h>

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "guide/guide_manager.h"
#include "services/item_vo.h"
#include "tests/support/item.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"
#include "ui/ui.h"
#include "ui/ui_hud_tip.h"

namespace Tessar {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Item = PackageMgr::Item;

struct PackageMgrTest : testing::Test {
    // The values are the ids in the Item table below: Gun is 10, AffixGun 14, Part 20 and
    // SinglePart 21. Change both together.
    enum { Gun = 10, BestGun, RareGun, PetFood, AffixGun, Part = 20, SinglePart };

    PackageMgrTest() {
        // Guns 12, 13 and 14 would each give 99 experience, far more than the 25 that gun 10
        // needs, so a single one wrongly counted as food would show at once. Items 11 and 21 have
        // no next level.
        world.WriteTable("Item", R"(
            {"id": 10, "gType": 4, "quality": 2, "pType": 1, "addExp": 10, "lvUpExp": 25, "nextLvId": 11},
            {"id": 11, "gType": 4, "quality": 6, "pType": 1},
            {"id": 12, "gType": 4, "quality": 4, "pType": 1, "addExp": 99},
            {"id": 13, "gType": 4, "quality": 1, "pType": 1007, "addExp": 99},
            {"id": 14, "gType": 4, "quality": 1, "pType": 2, "addExp": 99},
            {"id": 20, "gType": 2, "name": "齿轮", "quality": 1, "numMax": 5, "addExp": 4, "lvUpExp": 10, "nextLvId": 21},
            {"id": 21, "gType": 2, "numMax": 1})");
        world.WriteTable("Weapon", R"({"id": 1}, {"id": 1007}, {"id": 2, "tempAffixIds": [5]})");
        world.Write("Assets/Res/Prefabs/UI/UIDialog.prefab", R"({
            "UIDialog": {"btnOK": "OK", "btnCancel": "Cancel", "tipText": "Text"},
            "children": [{"name": "OK", "ButtonKeys": {}}, {"name": "Cancel", "ButtonKeys": {}}, {"name": "Text", "Text": {}}]})");
        world.Write("Assets/Res/Prefabs/UI/UIHUDTip.prefab", R"({"UIHUDTip": {}})");
        world.Write("Assets/Res/Prefabs/UI/UIPack.prefab", R"({})");
    }

    // Closes the dialog after looking, so that the next call notices only a new one.
    bool Asked() { // a dialog came up
        bool open = UI::IsOpened(UI::Dialog);
        UI::Close(UI::Dialog);
        return open;
    }

    // Members are built in this order, so the world and the log stand before the pack is first
    // asked for, and go after it is last used.
    World world;
    LogCapture log;
    PackageMgr& pack = PackageMgr::Instance();
};

TEST_F(PackageMgrTest, StartsEmptyWithTheConfiguredGold) {
    EXPECT_EQ(pack.gold, Game::Instance().config.initGold);
    EXPECT_FALSE(pack.PackageFull());
    EXPECT_EQ(pack.targetDragCellIndex, -1);
}

TEST_F(PackageMgrTest, OfflineItemsStackAsFarAsTheyMay) {
    std::vector<int> added;
    pack.SetAddItemEvent([&](auto& item) { added.push_back(item->cellId); }, false);
    for (int id : {Part, Part, SinglePart, SinglePart, Gun, Gun}) pack.AddPackageItem(MakeItem(id));
    // Both Parts share cell 0, as up to 5 may stack. Each SinglePart needs its own cell, 1 and 2,
    // and the Guns take 3 and 4.
    EXPECT_THAT(added, ElementsAre(0, 0, 1, 2, 3, 4));
    EXPECT_EQ(pack.playerPackageItems[0]->itemNum, 2);
    // Both kinds of part have the same gType, so 2 + 1 + 1 are counted.
    EXPECT_EQ(pack.GetItemCountByType(ItemType::Part), 4);
    EXPECT_EQ(UI::Panel<UIHUDTip>()->hudTipQueue.front().hudTipStr, "获得：齿轮");

    while (!pack.PackageFull()) pack.AddPackageItem(MakeItem(Gun));
    added.clear();
    // Filling the last cell asks nothing; only the item too many does, and it reaches no handler.
    EXPECT_FALSE(Asked());
    pack.AddPackageItem(MakeItem(Gun));
    EXPECT_TRUE(Asked());
    EXPECT_THAT(added, IsEmpty());
    // Nothing is expected of these two but that they do no harm.
    pack.AddPackageItem(nullptr);
    pack.AddPackageItem(std::make_shared<ItemVo>());
}

TEST_F(PackageMgrTest, RemovingTellsWithOrWithoutTheItemInItsCell) {
    std::vector<bool> stillThere;
    pack.SetRemoveItemEvent([](auto&) { FAIL() << "replaced"; }, false);
    pack.SetRemoveItemEvent([&](auto& item) { stillThere.push_back(pack.playerPackageItems[item->cellId] != nullptr); },
                            true);
    // Both items have the oid 5, in cells 3 and 9. The search by oid finds cell 3, so the one in
    // cell 9 is left for the removal by index.
    pack.UpdatePackageItem(MakeItem(Gun, 5, 3));
    pack.UpdatePackageItem(MakeItem(Gun, 5, 9));
    EXPECT_EQ(pack.GetItemByOid(5)->cellId, 3);
    pack.RemovePackageItemByOid(5);
    pack.RemovePackageItemByIndex(9);
    // Removal by oid tells after the cell was emptied, removal by index before.
    EXPECT_THAT(stillThere, ElementsAre(false, true));

    // An unknown oid is passed over in silence, but an empty cell or one outside the pack is
    // logged.
    pack.RemovePackageItemByOid(5);
    EXPECT_THAT(log.errors, IsEmpty());
    for (int cell : {9, -1, 100}) pack.RemovePackageItemByIndex(cell);
    EXPECT_THAT(log.errors, ElementsAre("物品格子9不存在物品,请检查", "物品格子-1不存在物品,请检查",
                                        "物品格子100不存在物品,请检查"));

    // With a count of 0 neither removal takes the item: each brings up a dialog and it stays in
    // cell 1.
    auto none = MakeItem(Gun, 6, 1);
    none->itemNum = 0;
    pack.UpdatePackageItem(none);
    pack.RemovePackageItemByOid(6);
    EXPECT_TRUE(Asked());
    pack.RemovePackageItemByIndex(1);
    EXPECT_TRUE(Asked());
    EXPECT_EQ(pack.playerPackageItems[1], none);
    none->itemNum = 1;
    pack.RemoveAll();
    EXPECT_EQ(pack.playerPackageItems[1], nullptr);
}

TEST_F(PackageMgrTest, ReportedItemsReachThePackPanelAndStayWithinThePack) {
    int updates = 0;
    pack.SetUpdateItemEvent([&](auto&) { ++updates; }, false);
    pack.UpdatePackageItem(MakeItem(Gun, 1, 0));
    // The handler is called only while the pack panel is open, hence 0 here and 1 after opening
    // it.
    EXPECT_EQ(updates, 0);
    UI::Open(UI::UIPACK, nullptr, false);
    pack.UpdatePackageItem(MakeItem(Gun, 1, 0));
    EXPECT_EQ(updates, 1);
    // Cells below and beyond the pack cost one error each, and the item is not stored.
    for (int cell : {-1, 100, 1 << 30}) pack.UpdatePackageItem(MakeItem(Gun, 2, cell));
    EXPECT_EQ(log.errors.size(), 3u);
    EXPECT_EQ(pack.GetItemByOid(2), nullptr);
}

TEST_F(PackageMgrTest, TheFirstPartIsTheTutorialsCue) {
    auto cue = [&] {
        pack.UpdatePackageItem(MakeItem(Part, 1));
        return GuideManager::Instance().GetGuideStepState(GuideStep::PickUpPart);
    };
    // The scene is the same for both cues, so only needGuide makes the difference.
    GameContext::curScene = SceneType::Guide;
    EXPECT_FALSE(cue()) << "the tutorial is off";
    Game::Instance().config.needGuide = true;
    EXPECT_TRUE(cue());
}

TEST_F(PackageMgrTest, HintsAtUpgradesThatThePackCanPayFor) {
    auto gun = MakeItem(Gun, 1), best = MakeItem(BestGun, 2);
    EXPECT_FALSE(pack.CheckWeaponCanUpgrade(*gun)) << "nobody carries it";
    // The empty slot in the middle must be skipped.
    pack.CarriedWeapons = [=] { return std::vector<Item>{gun, nullptr, best}; };
    int cell = 0;
    // Only the two plain Guns count, with 10 each, which makes 20. The 5 set afterwards reaches
    // exactly 25, and that is enough.
    for (int id : {Gun, RareGun, PetFood, AffixGun, Gun}) {
        pack.UpdatePackageItem(MakeItem(id, 50 + cell, cell));
        ++cell;
        EXPECT_FALSE(pack.CheckWeaponCanUpgrade(*gun)) << "20 of 25 at most";
    }
    gun->weapon->composeExp = 5;
    EXPECT_TRUE(pack.CheckWeaponCanUpgrade(*gun));
    EXPECT_FALSE(pack.CheckWeaponCanUpgrade(*best));
    pack.RemoveAll();
    EXPECT_FALSE(pack.CheckWeaponAllReadPoint({gun, best}));
    gun->weapon->composeExp = 25;
    EXPECT_TRUE(pack.CheckWeaponCanUpgrade(*gun)) << "its own experience is enough";

    best->weapon->parts[2] = MakeItem(SinglePart, 69); // can't get better
    best->weapon->parts[3] = MakeItem(Part, 70);
    // The fitted Part needs 10 and each one in the pack gives 4: the checks see 0, 4 and 8, and
    // after the loop 12.
    for (int i = 0; i < 3; ++i) {
        EXPECT_FALSE(pack.CheckWeaponAllReadPoint({best}));
        pack.UpdatePackageItem(MakeItem(Part, 80 + i, i));
    }
    EXPECT_TRUE(pack.CheckWeaponAllReadPoint({best}));
    // The 12 are still in the pack, but no fitted part is left that could use them.
    best->weapon->parts[3] = nullptr;
    EXPECT_FALSE(pack.CheckWeaponAllReadPoint({best}));
}

} // namespace
} // namespace Tessar
