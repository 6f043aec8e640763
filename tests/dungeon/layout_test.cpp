// The game's own rooms: whoever comes through a door can go on, nobody appears inside of a prop, and what is there to
// be used notices the hero.

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "app/asset_bundle_loader.h"
#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "app/resource_manager.h"
#include "foundation/game_const.h"
#include "foundation/singleton.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using platform::Vector3;

struct LayoutTest : testing::Test {
    LayoutTest() { AssetBundleLoader::AnswerAssets(); }

    // Reports each obstacle without stopping, so one run of the test lists everything that stands
    // in the way.
    static void ExpectFree(const platform::physics::Shape& shape, const std::string& place) {
        for (auto& solid : platform::physics::OverlapAll(shape))
            ADD_FAILURE() << place << ": " << solid->gameObject()->name() << " is in the way";
    }

    // Two cells lie side by side. Doors may be in the middle of each edge of a cell.
    static void Check(const std::string& path, int width, int depth) {
        SCOPED_TRACE(path);
        auto room = ResourceManager::Instance().Instantiate(path);
        ASSERT_TRUE(room);
        // A cell is 15 wide, and a door is 3 wide with 3 units of clear way behind it. The box is
        // centred at height 1 and reaches from 0.5 to 1.5, which keeps it off the floor.
        constexpr float HalfCell = 7.5f, HalfDoor = 1.5f, Way = 3, Height = 1;
        // The room is centred on the origin. For a width of 2 the columns lie at (0 + 1 - 2) * 7.5
        // = -7.5 and at 7.5; for a depth of 1 the box is centred at 7.5 - 1.5 = 6 and covers 4.5
        // to 7.5, right up to the edge.
        for (int column = 0; column < width; ++column)
            for (float side : {-1.0f, 1.0f})
                ExpectFree({.center = {static_cast<float>(2 * column + 1 - width) * HalfCell, Height,
                                       side * (static_cast<float>(depth) * HalfCell - Way / 2)},
                            .half = {HalfDoor, Height / 2, Way / 2}},
                           "behind the door of column " + std::to_string(column));
        // The same for the other two edges, with the axes and the half sizes of the box exchanged.
        for (int row = 0; row < depth; ++row)
            for (float side : {-1.0f, 1.0f})
                ExpectFree({.center = {side * (static_cast<float>(width) * HalfCell - Way / 2), Height,
                                       static_cast<float>(2 * row + 1 - depth) * HalfCell},
                            .half = {Way / 2, Height / 2, HalfDoor}},
                           "behind the door of row " + std::to_string(row));

        // A ball of radius 0.4, one unit above the point, stands for whoever appears there.
        auto stand = [](const platform::Transform& point) {
            ExpectFree({.center = point.position() + Vector3(0, Height, 0), .radius = 0.4f},
                       point.gameObject()->name());
        };
        // These points are optional: a layout that lacks one simply has nothing to check for it.
        if (auto crate = room->transform()->Find("CratePoint")) stand(*crate);
        if (auto boss = room->transform()->Find("BossBorn")) stand(*boss);
        if (auto monsters = room->transform()->Find("Monster"))
            for (auto* point : monsters->Children()) stand(*point);
        // A trigger on a layer that the player's layer doesn't touch would never notice the hero,
        // whatever its size.
        for (auto& zone : room->GetComponentsInChildren<platform::Collider>(true))
            if (zone->isTrigger && !platform::layers::Has(platform::layers::GetRules().touches[GameLayer::Player],
                                                          zone->gameObject()->layer()))
                ADD_FAILURE() << "the hero can't touch the zone of " << zone->gameObject()->name();
        // Rooms are all checked at the same spot, so one left behind would stand in the way of the
        // next.
        room->Destroy();
    }

    // Declared before `data`, because members are built in that order and the loader is fetched
    // when the world is already there.
    World world;
    DataLoader& data = DataLoader::Instance();
};

TEST_F(LayoutTest, NothingStandsInTheWay) {
    for (auto& look : data.GetRoomStruct()) {
        // The folder is named after the number of cells, so 2 by 1 is "2" and 2 by 2 is "4".
        // Layouts for two cells are checked lying along x.
        auto check = [&](const std::vector<int>& ids, int width, int depth) {
            for (int id : ids)
                Check(fmt::format("Prefabs/Room/Room/{}/{}/{}/Room_{}.prefab", look->greatStyle, look->smallStyle,
                                  width * depth, id),
                      width, depth);
        };
        check(look->room1, 1, 1);
        check(look->room2, 2, 1);
        check(look->room4, 2, 2);
    }
    for (auto& event : data.GetEventRoom())
        Check(fmt::format("Prefabs/Room/Room/1/20/Room_{}.prefab", event->type), 1, 1);
    // The table holds only the file name for a boss room, while each trap below brings its whole
    // path.
    Check("Prefabs/Room/Room/1/boss/" + data.GetRoomStyle(3)->bossElementPref, 2, 2);
    for (auto& trap : data.GetBossTrap()) Check(trap->roomElementPrefab, 2, 2);
}

} // namespace
} // namespace Tessar
