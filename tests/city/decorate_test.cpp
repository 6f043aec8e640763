// Props on the anchors of the city's cells.

#include "app/data/data_loader.h"
#include "app/resource_manager.h"
#include "city/city_area_decorate_ctrl.h"
#include "dungeon/decorate.h"
#include "tests/city/in_the_city.h"
#include "units/walk.h"

namespace Tessar::OpenCity {
namespace {

// Fills cells of the first block with props from rows that the tests make up, so that the expected
// counts don't hang on the game's own table. In the first two tests rows come first, then a cell
// is registered with its anchors, and only activating it puts props there; they are counted below
// the controller's root. Deactivating clears the cell, and breaking its last prop starts a
// recovery that frames must run out. The last test leaves the controller alone and looks for
// walking room around the enemy points of street props.
struct CityDecorateTest : InTheCity {
    // A row in place of the game's own.
    void AddRow(int size, int type, bool CityDecorateCo::*place) {
        auto row = std::make_shared<CityDecorateCo>();
        row->size = size;
        row->type = type;
        (*row).*place = true;
        row->prefabPath = "Prefabs/Decorate/Barrel.prefab";
        rows.push_back(row);
        // The table is made anew with each call and takes the rows so far, so none of the game's
        // own remain.
        DataLoader::Instance().CityDecorateMap.emplace().rows = rows;
    }
    Pt Street() { // not where the hero arrives
        auto& ambushes = *First().BattleVos;
        return ambushes.front()->pt == Pt{4, 4} ? ambushes.back()->pt : ambushes.front()->pt;
    }
    // A cell gets anchors, and is registered.
    platform::Ref<CityAreaDecorateGrid> Register(Pt pt, const char* group, int anchors) {
        // The holder and its anchors must hang below the cell before it is configured. The
        // holder's name tells the kind of place, which has to match the flag set in the rows.
        auto grid = city().GetCityGrid(First(), pt);
        auto holder = platform::SceneObject::Create(group, grid->transform())->transform();
        for (int i = 0; i < anchors; ++i)
            platform::SceneObject::Create("anchor", holder)
                ->transform()
                ->SetLocalPosition({static_cast<float>(i), 0, 0});
        ctrl.ConfigDecorateGrid(First(), *grid);
        return ctrl.Find(First(), pt);
    }
    std::vector<platform::Ref<Decorate>> Props() { return ctrl.DecorateRoot()->GetComponentsInChildren<Decorate>(); }
    CityAreaDecorateCtrl ctrl;
    DataLoader::Rows<CityDecorateCo> rows;
};

TEST_F(CityDecorateTest, ACellHoldsWhatFitsOnItsAnchorsAndInItsBudget) {
    for (int type : {1, 0, 1}) AddRow(4, type, &CityDecorateCo::roadSide);
    // Three props of 4 would make 12, and two are expected, 8 in all. A row of 11 would leave no
    // room for a second prop, and the row of 1 would fit as a third but belongs to another kind of
    // place.
    AddRow(11, 0, &CityDecorateCo::roadSide);
    AddRow(1, 0, &CityDecorateCo::insideGrid);
    Pt pt = Street();
    EXPECT_FALSE(Register({4, 4}, "RoadSide", 3)) << "the hero arrives there";
    auto cell = Register(pt, "RoadSide", 3);
    ASSERT_TRUE(cell);
    EXPECT_TRUE(Props().empty());
    ctrl.ActiveDecorateGrid(First(), pt);
    EXPECT_EQ(Props().size(), 2u);
    ctrl.InactiveDecorateGrid(First(), pt);
    EXPECT_TRUE(Props().empty());
    ctrl.ActiveDecorateGrid(First(), pt);
    EXPECT_EQ(Props().size(), 2u);
}

TEST_F(CityDecorateTest, ACellWhoseLastBreakablePropIsGoneRecovers) {
    for (int i = 0; i < 2; ++i) AddRow(2, 1, &CityDecorateCo::insideRoad);
    Pt pt = Street();
    auto cell = Register(pt, "RoadInSide", 2);
    ASSERT_TRUE(cell);
    ctrl.ActiveDecorateGrid(First(), pt);
    for (auto& prop : Props()) {
        // Holds before each break, also with one prop left: only the last one starts the recovery.
        EXPECT_FALSE(cell->isRecovering);
        ctrl.BreakDecorate(prop);
    }
    EXPECT_TRUE(cell->isRecovering);
    auto wait = [&](int seconds) {
        for (int frames = seconds * 30; frames > 0; --frames) Frame(), ctrl.OnUpdate();
    };
    // 870 frames are too few, and 60 more are enough.
    wait(29);
    EXPECT_TRUE(cell->isRecovering);
    wait(2);
    EXPECT_FALSE(cell->isRecovering);
}

TEST_F(CityDecorateTest, WhatWasLeftInTheRoadGivesEnemiesRoomToAppearAndWalkOn) {
    constexpr float Room = 0.65f; // their own radius, and what their ways keep from obstacles
    for (int kind : {1, 2, 3}) {
        auto props = ResourceManager::Instance().Instantiate(
            fmt::format("Prefabs/OpenWold/City01/Habitation/Street_{}.prefab", kind));
        ASSERT_TRUE(props);
        props->transform()->SetPosition(city().CellCenter(First(), {4, 4}));
        for (auto* point : props->transform()->Find("EnemyPoint")->Children())
            EXPECT_FALSE(Walk::From(point->position(), 0, Room).places.empty())
                << kind << " " << point->gameObject()->name();
        props->Destroy();
        // Without a frame in between, the destroyed props could still stand among the next kind.
        Frame();
    }
}

} // namespace
} // namespace Tessar::OpenCity
