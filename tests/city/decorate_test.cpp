// Props on the anchors of the city's cells.

#include "app/data/data_loader.h"
#include "city/city_area_decorate_ctrl.h"
#include "dungeon/decorate.h"
#include "tests/city/in_the_city.h"

namespace Tessar::OpenCity {
namespace {

struct CityDecorateTest : InTheCity {
    // Rows in place of the game's own.
    void SetRows(std::vector<CityDecorateCo> rows) {
        auto& table = DataLoader::Instance().CityDecorateMap.emplace();
        for (auto& row : rows) {
            row.prefabPath = "Prefabs/Decorate/Barrel.prefab";
            table.rows.push_back(std::make_shared<CityDecorateCo>(row));
        }
    }
    // A cell gets anchors, and is registered.
    platform::Ref<CityAreaDecorateGrid> Register(Pt pt, const char* group, int anchors) {
        auto grid = city().GetCityGrid(First(), pt);
        auto holder = platform::SceneObject::Create(group, grid->transform())->transform();
        for (int i = 0; i < anchors; ++i)
            platform::SceneObject::Create("anchor", holder)->transform()->SetLocalPosition({static_cast<float>(i), 0, 0});
        ctrl.ConfigDecorateGrid(First(), *grid);
        return ctrl.Find(First(), pt);
    }
    std::vector<platform::Ref<Decorate>> Props() { return ctrl.DecorateRoot()->GetComponentsInChildren<Decorate>(); }
    CityAreaDecorateCtrl ctrl;
};

TEST_F(CityDecorateTest, ACellHoldsWhatFitsOnItsAnchorsAndInItsBudget) {
    SetRows({{.id = 1, .size = 4, .type = 1, .roadSide = true}, {.id = 2, .size = 4, .roadSide = true},
             {.id = 3, .size = 4, .type = 1, .roadSide = true}, {.id = 4, .size = 11, .roadSide = true},
             {.id = 5, .size = 1, .insideGrid = true}});
    Pt pt = First().BattleVos->front()->pt == Pt{4, 4} ? First().BattleVos->back()->pt : First().BattleVos->front()->pt;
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
    SetRows({{.id = 1, .size = 2, .type = 1, .insideRoad = true}, {.id = 2, .size = 2, .type = 1, .insideRoad = true}});
    Pt pt = First().BattleVos->front()->pt == Pt{4, 4} ? First().BattleVos->back()->pt : First().BattleVos->front()->pt;
    auto cell = Register(pt, "RoadInSide", 2);
    ASSERT_TRUE(cell);
    ctrl.ActiveDecorateGrid(First(), pt);
    for (auto& prop : Props()) {
        EXPECT_FALSE(cell->isRecovering);
        ctrl.BreakDecorate(prop);
    }
    EXPECT_TRUE(cell->isRecovering);
    for (int i = 0; i < 29 * 30; ++i) Frame(), ctrl.OnUpdate();
    EXPECT_TRUE(cell->isRecovering);
    for (int i = 0; i < 2 * 30; ++i) Frame(), ctrl.OnUpdate();
    EXPECT_FALSE(cell->isRecovering);
}

} // namespace
} // namespace Tessar::OpenCity
