// The game's own rooms: whoever comes through a door can go on, everybody who is to fight there has a place, nobody
// appears inside of a prop, and what is there to be used notices the hero.

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <set>

#include "app/asset_bundle_loader.h"
#include "app/data/data_loader.h"
#include "app/data/difficulty_tables.h"
#include "app/data/room_tables.h"
#include "app/resource_manager.h"
#include "dungeon/room_style.h"
#include "foundation/game_const.h"
#include "foundation/singleton.h"
#include "platform/physics/physics.h"
#include "platform/scene/layers.h"
#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using platform::Vector3;

// Works on the game's own assets and tables. How many places a room needs is derived from the
// tables, so a larger enemy group can make a room fail that has not changed.
struct ContentRoomsTest : testing::Test {
    ContentRoomsTest() { AssetBundleLoader::AnswerAssets(); }

    // Reports each solid thing in the way, so one run names all of them.
    static void ExpectFree(const platform::physics::Shape& shape, const std::string& place) {
        for (auto& solid : platform::physics::OverlapAll(shape))
            ADD_FAILURE() << place << ": " << solid->gameObject()->name() << " is in the way";
    }

    int EnemiesOf(const EnemyConfigCo& group) const {
        int count = 0;
        // The numbers of enemies stand at the odd places: {101, 3, 102, 2} gives 3 + 2 = 5.
        for (size_t i = 1; i < group.Count.size(); i += 2) count += group.Count[i];
        return count;
    }
    // The most that come at once into a room of so many cells. Below the city any style may meet any group.
    int MostEnemies(int cells) const {
        int most = 0;
        for (auto& group : data.GetEnemyConfig())
            if (group->weight > 0 && group->roomSize == cells) most = std::max(most, EnemiesOf(*group));
        return most;
    }
    // Into an event room.
    int MostEnemies(const EventRoomCo& event) const {
        // GoldMonster needs one place even without a group. A group is not added to it: one of 4
        // makes 4, not 5.
        int most = static_cast<RoomEventType>(event.type) == RoomEventType::GoldMonster ? 1 : 0;
        for (int id : event.monsterGroupIds)
            if (auto group = data.GetEnemyConfig(id)) most = std::max(most, EnemiesOf(*group));
        return most;
    }
    // Beside the boss himself.
    int MostExtraBosses() const {
        int most = 0;
        // A level can't bring more than it has ids for: extraBossNum 3 with two ids counts as 2.
        for (auto& level : data.GetLevelDifficulty())
            most = std::max(most, std::min(level->extraBossNum, static_cast<int>(level->extraBossIds.size())));
        return most;
    }

    // Two cells lie side by side. Doors may be in the middle of each edge of a cell.
    static void Check(const std::string& path, int width, int depth, int enemies) {
        SCOPED_TRACE(path);
        auto room = ResourceManager::Instance().Instantiate(path);
        // A missing prefab ends only this call; the test goes on with the next room.
        ASSERT_TRUE(room);
        // A cell measures 15 and a door 3. The boxes reach from 0.5 to 1.5 in height and so stay
        // clear of a floor at 0.
        constexpr float HalfCell = 7.5f, HalfDoor = 1.5f, Way = 3, Height = 1;
        // The room's middle is at 0. With width 2 the columns lie at (0 + 1 - 2) * 7.5 = -7.5 and
        // at 7.5. With depth 2 the box is centred at 2 * 7.5 - 1.5 = 13.5 and reaches from 12 to
        // the edge at 15.
        for (int column = 0; column < width; ++column)
            for (float side : {-1.0f, 1.0f})
                ExpectFree({.center = {static_cast<float>(2 * column + 1 - width) * HalfCell, Height,
                                       side * (static_cast<float>(depth) * HalfCell - Way / 2)},
                            .half = {HalfDoor, Height / 2, Way / 2}},
                           "behind the door of column " + std::to_string(column));
        // The same with the axes exchanged, for the doors at the other two sides.
        for (int row = 0; row < depth; ++row)
            for (float side : {-1.0f, 1.0f})
                ExpectFree({.center = {side * (static_cast<float>(width) * HalfCell - Way / 2), Height,
                                       static_cast<float>(2 * row + 1 - depth) * HalfCell},
                            .half = {Way / 2, Height / 2, HalfDoor}},
                           "behind the door of row " + std::to_string(row));

        auto stand = [](const platform::Transform& point) {
            ExpectFree({.center = point.position() + Vector3(0, Height, 0), .radius = 0.4f},
                       point.gameObject()->name());
        };
        // Either point may be missing, as not every room has a crate or a boss.
        if (auto crate = room->transform()->Find("CratePoint")) stand(*crate);
        if (auto boss = room->transform()->Find("BossBorn")) stand(*boss);
        auto monsters = room->transform()->Find("Monster");
        int places = monsters ? monsters->ChildCount() : 0;
        if (places < enemies)
            ADD_FAILURE() << "places for enemies, below Monster: " << places << "; that many may come: " << enemies;
        // Tries the spare places too, not just as many as are needed.
        for (int i = 0; i < places; ++i) stand(*monsters->GetChild(i));
        // A trigger on a layer that the player's layer doesn't touch would never notice him.
        for (auto& zone : room->GetComponentsInChildren<platform::Collider>(true))
            if (zone->isTrigger && !platform::layers::Has(platform::layers::GetRules().touches[GameLayer::Player],
                                                          zone->gameObject()->layer()))
                ADD_FAILURE() << "the hero can't touch the zone of " << zone->gameObject()->name();
        // The next room is put in the same place, where the props of this one would be found as
        // well.
        room->Destroy();
    }

    World world;
    DataLoader& data = DataLoader::Instance();
};

TEST_F(ContentRoomsTest, EverybodyHasAPlaceAndNothingStandsInTheWay) {
    for (auto& look : data.GetRoomStruct()) {
        // The folder after the styles is the number of cells: room 7 of 2 by 1 cells in style 1/2
        // is Prefabs/Room/Room/1/2/2/Room_7.prefab.
        auto check = [&](const std::vector<int>& ids, int width, int depth, bool fights = true) {
            for (int id : ids)
                Check(fmt::format("Prefabs/Room/Room/{}/{}/{}/Room_{}.prefab", look->greatStyle, look->smallStyle,
                                  width * depth, id),
                      width, depth, fights ? MostEnemies(width * depth) : 0);
        };
        check(look->room1, 1, 1);
        check({14}, 1, 1, false); // the lesson of rolling,
        check({15}, 1, 1);        // and that of shooting
        check(look->room2, 2, 1);
        check(look->room4, 2, 2);
    }
    for (auto& event : data.GetEventRoom())
        Check(fmt::format("Prefabs/Room/Room/1/20/Room_{}.prefab", event->type), 1, 1, MostEnemies(*event));
    // A set, so that a prefab named by several styles or traps is checked once.
    std::set<std::string> ofBosses;
    for (auto& style : data.GetRoomStyle())
        if (!style->bossElementPref.empty())
            ofBosses.insert(fmt::format("Prefabs/Room/Room/{}/boss/{}", style->greatStyle, style->bossElementPref));
    for (auto& trap : data.GetBossTrap()) ofBosses.insert(trap->roomElementPrefab);
    for (auto& path : ofBosses) Check(path, 2, 2, MostExtraBosses());
}

} // namespace
} // namespace Tessar
