/*
 * Drops gold, energy and items through the DropManager singleton and checks what appears, where it
 * lies and who gets it. The fixture writes small tables, so the expected lists can be worked out
 * by hand. Tests about movement let frames run first. Worth() then gives the flying pick-ups and
 * Items() the things on the ground. The manager keeps its state between drops, so loops over cases
 * empty it with ClearAll() at the end of a pass.
 */
#include "dungeon/drop_manager.h"

#include <gmock/gmock.h>

#include "app/data/data_loader.h"
#include "app/data/drop_tables.h"
#include "dungeon/room_manager.h"
#include "services/package_mgr.h"
#include "tests/dungeon/in_a_dungeon.h"

namespace Tessar {
namespace {

using platform::Ref;
using platform::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

const std::map<std::string, std::string> Files = {
    {"Assets/Res/Prefabs/Effect/GoldCoin.prefab", R"({"name": "Coin"})"},
    {"Assets/Res/Prefabs/Effect/BlueCrystal.prefab", R"({"name": "Crystal"})"},
};

struct DropTest : InADungeon {
    DropTest() : InADungeon(Files) {
        // Item 3 has no level and serves as the fixed extra in the draw by level. Item 14 has a
        // level but no quality, which leaves it out when a quality is asked for.
        world.WriteTable("Item", R"(
            {"id": 1, "gType": 3, "level": 1}, {"id": 2, "gType": 3, "level": 2}, {"id": 3, "gType": 5},
            {"id": 11, "gType": 4, "level": 1, "quality": 1}, {"id": 12, "gType": 4, "level": 1, "quality": 2},
            {"id": 13, "gType": 4, "level": 1, "quality": 2}, {"id": 14, "gType": 4, "level": 3})");
        // An entry reads item_count_weight: 1_2_5 is two pieces of item 1 at weight 5. In group 2
        // only item 2 has a weight above 0.
        world.WriteTable("DropGroup", R"({"id": 1, "goods": "1_2_5,2_1_5,11_1_5"},
            {"id": 2, "goods": "1_1_0,2_1_5,11_1_0"})");
        world.WriteTable("General", R"({"id": 3001, "value": "1"}, {"id": 3002, "value": "1"})");
        world.WriteTable("OpenWorldDropWeight", R"(
            {"id": 1, "level": 1, "type": 2, "difficulty": 1, "dropWeight": 1, "dropNumber": 2},
            {"id": 2, "level": 3, "type": 2, "difficulty": 2, "dropWeight": 1, "dropNumber": 1})");
        // With ten to a pile, 25 becomes 10, 10 and 5.
        GameContext::game->config.GoldStackNumber = GameContext::game->config.EnergyStackNumber = 10;
    }
    DropManager& Drops() { return DropManager::Instance(); }
    // Lists the amounts of the pick-ups in play. Those already taken stay in flyItemMap with
    // BIsAwake off and must be passed over.
    std::vector<int> Worth(FlyItemType type) {
        std::vector<int> worth;
        for (auto& item : Drops().flyItemMap[static_cast<size_t>(type)])
            if (item->BIsAwake) worth.push_back(item->itemNum);
        return worth;
    }
    std::shared_ptr<const ItemCo> Row(int id) { return DataLoader::Instance().GetItem(id); }
};

TEST_F(DropTest, AValueIsSplitIntoPickUps) {
    for (auto& [value, worth] : {std::pair(25, std::vector{10, 10, 5}), {20, {10, 10}}, {0, {}}}) {
        Drops().DropGoldCoin(value, {}, true, 0);
        EXPECT_EQ(Worth(FlyItemType::Gold), worth) << value;
        Drops().ClearAll();
    }
}

TEST_F(DropTest, PickUpsRestThenFlyToTheHeroWhoIsNear) {
    for (float frame : {0.02f, 0.25f}) { // long frames must not carry them past him
        SCOPED_TRACE(frame);
        int got = 0;
        auto take = [&](Ref<FlyingItem> item) { got += item->itemNum; };
        Drops().DropFlyingItem(FlyItemType::Gold, 7, 10, {3, 0, 0}, false, take);
        Drops().DropFlyingItem(FlyItemType::Gold, 100, 100, {6, 0, 0}, false, take);
        world.Frames(platform::RoundToInt(0.75f / frame), frame);
        EXPECT_FLOAT_EQ(Drops().flyItemMap[1][0]->transform()->position().x, 3);
        world.Frames(platform::RoundToInt(2 / frame), frame);
        EXPECT_EQ(got, 7);
        EXPECT_THAT(Worth(FlyItemType::Gold), ElementsAre(100)) << "too far away";
        Drops().DropFlyingItem(FlyItemType::Gold, 1, 1, {}, false, take);
        // The 7 was taken and its object went idle, so a third drop must leave the pool at two.
        EXPECT_EQ(Drops().flyItemMap[1].size(), 2u) << "the idle one is used again";
        Drops().ClearAll();
    }
}

TEST_F(DropTest, WhatTouchesTheHeroIsHis) {
    int gold = PackageMgr::Instance().gold;
    Stats().ep = 10;
    Drops().DropGoldCoin(25, {1, 0, 0}, true, 0);
    Drops().DropEnergy(25, {1, 0, 0}, true, 0);
    world.Frames(100);
    EXPECT_EQ(PackageMgr::Instance().gold - gold, 25);
    EXPECT_EQ(Stats().ep, 35);
}

TEST_F(DropTest, GoldAndEnergyFollowRowRunAndSource) {
    // A range of one number is that amount; a range of three gives nothing. For the richer coins
    // 15 + 5 = 20 is split into two piles first, and each is then tripled to 30. Tripling before
    // the split would give six piles of 10.
    struct {
        const char* name;
        DropCo row;
        DropRate rate;
        DropExtraParam extra;
        std::vector<int> gold, energy;
    } cases[] = {
        {"an enemy", {.DropType = 2, .goldRange = {15}, .energyRange = {5, 5}}, {100, 100, 0}, {}, {10, 5}, {5}},
        {"out of luck", {.DropType = 2, .goldRange = {15}, .energyRange = {5}}, {0, 0, 0}, {}, {}, {}},
        {"a crate needs no luck",
         {.goldRange = {15}, .energyRange = {5}},
         {100, 100, 0},
         {.ignoreGoldDropRate = true},
         {10, 5},
         {}},
        {"richer coins, not more",
         {.DropType = 1, .goldRange = {15}, .energyRange = {}},
         {0, 100, 0},
         {.goldPlus = 5, .goldMultiply = 3},
         {30, 30},
         {}},
        {"no range", {.DropType = 1, .goldRange = {1, 2, 3}, .energyRange = {}}, {0, 100, 0}, {}, {}, {}},
    };
    for (auto& c : cases) {
        Drops().GeneralDrop(c.row, c.rate, {}, 0, 0, c.extra);
        EXPECT_EQ(Worth(FlyItemType::Gold), c.gold) << c.name;
        EXPECT_EQ(Worth(FlyItemType::Energy), c.energy) << c.name;
        Drops().ClearAll();
    }
}

TEST_F(DropTest, AGroupGivesDifferentEntriesOrNothing) {
    Drops().DropByGroup(1, 3, {}, {}, false);
    EXPECT_THAT(Items(), testing::UnorderedElementsAre(1, 1, 2, 11));
    Drops().ClearAll();
    // Leaving out item 11 keeps two entries for three draws. Nothing drops then, not even those
    // two, and an error is logged.
    Drops().DropByGroup(1, 3, {}, {11}, false);
    EXPECT_THAT(Items(), IsEmpty());
    EXPECT_TRUE(log.HasError("3数量大于配置的物品数2"));
    for (int i = 0; i < 10; ++i) Drops().DropByGroup(2, 1, {}, {}, false);
    EXPECT_EQ(Items(), std::vector(10, 2)) << "the others weigh nothing";
}

TEST_F(DropTest, TheCityGivesNoMoreThanItsLevelsAllow) {
    // kinds holds gType values: 4 for the weapons, 5 for item 3, the fixed one. Asking for 3, or
    // for 0 with 3 added by the run, still ends at the row's dropNumber of 2. Quality 1 fits item
    // 11 alone, so two asked for give one.
    struct {
        const char* name;
        int difficulty, min, max, count, quality, fixed;
        std::vector<int> kinds;
        int plus = 0;
    } cases[] = {
        {"two of three weapons", 1, 1, 1, 3, 0, 3, {4, 4, 5}},
        {"more than the row says, by the run", 1, 1, 1, 0, 0, 3, {4, 4, 5}, 3},
        {"of one quality", 1, 1, 1, 2, 1, 0, {4}},
        {"no such level", 1, 5, 6, 1, 0, 3, {}},
        {"nothing to draw from: not even the fixed one", 2, 3, 3, 1, 6, 3, {}},
    };
    for (auto& c : cases) {
        DropExtraParam extra;
        extra.weaponQuality = c.quality;
        extra.itemCountPlus = c.plus;
        Drops().DropWorldItemByLevel(c.difficulty, c.min, c.max, c.count, c.count, {}, extra, c.fixed);
        std::vector<int> kinds;
        for (int id : Items()) kinds.push_back(Row(id)->gType);
        EXPECT_EQ(kinds, c.kinds) << c.name;
        EXPECT_FALSE(log.TakeErrors().empty()) << c.name;
        Drops().ClearAll();
    }
}

TEST_F(DropTest, AFullPackTakesDrugsOnly) {
    auto& pack = PackageMgr::Instance().playerPackageItems;
    pack.fill(std::make_shared<ItemVo>());
    std::vector<int> taken;
    for (int id : {1, 3}) {
        auto drop = Drops().DropItemCo(Row(id), {2, 0, 0}, false);
        drop->PickUpAction = [&](Ref<DropObject> drop) {
            taken.push_back(drop->itemData->itemId);
            drop->Dispose();
        };
        Drops().AddDropObject(drop);
        Drops().AddDropObject(drop);
    }
    auto shown = Drops().DropItemCo(Row(3), {2, 0, 0}, false);
    shown->isEffectItem = true; // the pack, or the mail, has it already
    Drops().AddDropObject(shown);
    world.Frames(30);
    EXPECT_THAT(taken, ElementsAre(1));
    // The real item 3 still lies there, and once although it was added twice; the shown one has
    // gone in spite of the full pack.
    EXPECT_THAT(Items(), ElementsAre(3));
    // A free cell starts the pick-up, yet the pack is looked at again on arrival: filling the cell
    // midway must leave the item untaken.
    pack[5] = nullptr;
    world.Frames(2);
    EXPECT_EQ(Drops()._pickingUpObjs.size(), 1u);
    pack[5] = std::make_shared<ItemVo>(); // full again while it comes
    world.Frames(30);
    EXPECT_THAT(Items(), ElementsAre(3));
    pack[5] = nullptr;
    world.Frames(30);
    EXPECT_THAT(taken, ElementsAre(1, 3));
}

TEST_F(DropTest, AnActionMayClearEverything) {
    int taken = 0;
    // The first action empties the list while the manager is still busy with it, so the other two
    // must not be taken any more.
    for (int i = 0; i < 3; ++i) {
        auto drop = Drops().DropItemCo(Row(1), {}, false);
        drop->PickUpAction = [&](Ref<DropObject>) {
            ++taken;
            Drops().ClearAll();
        };
        Drops().AddDropObject(drop);
    }
    Drops().DropFlyingItem(FlyItemType::Gold, 20, 10, {}, false, [&](Ref<FlyingItem>) { Drops().ClearAll(); });
    world.Frames(60);
    EXPECT_EQ(taken, 1);
    EXPECT_THAT(log.errors, IsEmpty());
}

TEST_F(DropTest, ItemsStayWithinTheRoom) {
    auto room = platform::Make<Room>();
    RoomManager::Instance().curRoom = room.get();
    GameContext::curScene = SceneType::Copy;
    for (int i = 0; i < 50; ++i) {
        // Tried 50 times because the place may vary. The start is only 0.1 inside both limits, so
        // a step outward has to be held back.
        auto place = Drops().DropItemCo(Row(1), {0.6f, 0, 14.4f}, true)->transform()->position();
        EXPECT_GE(place.x, 0.5f);
        EXPECT_LE(place.z, 14.5f);
    }
}

} // namespace
} // namespace Tessar
