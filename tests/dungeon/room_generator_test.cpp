/*
 * Generates layers and holds them to the rules of their style. Some tests use the game's own
 * tables and many seeds and check only rules; those on SmallTables write tiny tables, so that the
 * exact order of rooms is known. FillLayer does the whole work on a run. The other tests go step
 * by step: Init takes the run and a style, then the planned rooms are put into `RoomDatas`, and
 * MapAllRooms turns them into the rooms of the current layer. The generator is a shared instance,
 * so its `RoomDatas` can be read and set from outside between these steps.
 */
#include "dungeon/room_generator.h"

#include <gmock/gmock.h>
#include <set>

#include "app/asset_bundle_loader.h"
#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "city/city_vo.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "foundation/random_mananger.h"
#include "tests/support/log_capture.h"
#include "tests/support/run.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using testing::ElementsAre;
using Rooms = std::vector<std::shared_ptr<Model::RoomVo>>;

// `pt` is the cell with the lowest coordinates: a room at (1, 0) that is 1 by 2 covers (1, 0) and
// (1, 1).
std::set<std::pair<int, int>> CellsOf(const Model::RoomVo& room) {
    std::set<std::pair<int, int>> cells;
    for (int x = 0; x < room.sizeX; ++x)
        for (int y = 0; y < room.sizeY; ++y) cells.emplace(room.pt.x + x, room.pt.y + y);
    return cells;
}

// Rooms neither overlap nor hang loose: each door lies between its room and the one before.
void CheckPlaces(const Rooms& rooms) {
    std::set<std::pair<int, int>> taken;
    for (size_t i = 0; i < rooms.size(); ++i) {
        auto& room = *rooms[i];
        auto cells = CellsOf(room);
        for (auto& cell : cells) ASSERT_TRUE(taken.insert(cell).second) << "rooms overlap";
        ASSERT_EQ(room.index, static_cast<int>(i));
        // The first room has none before it, and so no door to check.
        if (i == 0) continue;
        auto before = CellsOf(*rooms[i - 1]);
        // The door lies on the lower or left edge of the cell `doorPt`. Going right with the door
        // at (1, 0), the new room holds (1, 0) and the one before holds (0, 0). Going up compares
        // with the cell below; going down is the same edge with the rooms exchanged. Any other
        // direction counts as no way in.
        std::pair at(room.doorPt.x, room.doorPt.y);
        auto below = std::pair(at.first, at.second - 1), left = std::pair(at.first - 1, at.second);
        bool open = room.direction == Direction::Up ? cells.contains(at) && before.contains(below)
                    : room.direction == Direction::Down
                        ? before.contains(at) && cells.contains(below)
                        : room.direction == Direction::Right && cells.contains(at) && before.contains(left);
        ASSERT_TRUE(open) << "no way into room " << i;
    }
}

struct RoomGeneratorTest : testing::Test {
    World world;
    LogCapture log;
};

TEST_F(RoomGeneratorTest, TheFirstTrainingTeachesWhoSkippedTheTutorial) {
    AssetBundleLoader::AnswerAssets();
    // This value marks a player who skipped the tutorial. It is set by a static call and not kept
    // in the fixture, hence the reset at the end.
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::TECH, 2);
    auto run = MakeRun(RoomHelper::GenLayerStyles({1, 2}));
    // Empties the layer before filling it again, so the second call doesn't see the rooms of the
    // first.
    auto layouts = [&] {
        run->curLayer->rooms.clear();
        RoomGenerator::Instance().FillLayer(run);
        std::vector<int> ids;
        for (auto& room : run->curLayer->rooms)
            if (room->type == RoomStyle::Battle) ids.push_back(room->elementId);
        return ids;
    };
    EXPECT_THAT(layouts(), ElementsAre(14, 15));
    // Two styles were generated above, so 1 is still a valid layer.
    run->curLayer->index = 1;
    EXPECT_THAT(layouts(), testing::Each(testing::Lt(14))) << "that is over with the first layer";
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::TECH, 0);
}

TEST_F(RoomGeneratorTest, ThousandsOfLayersKeepTheRulesOfTheirStyle) {
    AssetBundleLoader::AnswerAssets();
    for (int seed = 1; seed <= 3000; ++seed) {
        SCOPED_TRACE(seed);
        // Seeded before the styles are generated, so that a seed named in a failure can be
        // repeated by itself.
        RandomMananger::Instance().Init(seed);
        auto run = MakeRun(RoomHelper::GenLayerStyles({1, 2, 3, 4, 5, 6}), {}, 1 + seed % 6);
        // Runs through 0 to 5, one for each of the six styles.
        run->curLayer->index = seed % 6;
        RoomGenerator::Instance().FillLayer(run);
        auto& rooms = run->curLayer->rooms;
        // An assertion in a helper leaves only the helper. This wrapper ends the test too, at the
        // first seed that breaks a rule.
        ASSERT_NO_FATAL_FAILURE(CheckPlaces(rooms));

        auto style = DataLoader::Instance().GetRoomStyle(run->layerStyles[run->curLayer->index].logicStyleId);
        int battles = 0, events = 0, large = 0;
        // Keyed by size and id together, because layouts of different sizes are numbered
        // separately and may share an id.
        std::set<std::pair<int, int>> layouts;
        for (auto& room : rooms) {
            int cells = room->sizeX * room->sizeY;
            events += room->type == RoomStyle::Event;
            if (room->type != RoomStyle::Battle) continue;
            ++battles;
            large += cells == 4;
            ASSERT_TRUE(layouts.emplace(cells, room->elementId).second) << "a layout came twice";
            ASSERT_TRUE(room->enemyWaves && !room->enemyWaves->empty());
            ASSERT_TRUE(room->rotate >= 0 && room->rotate < 4);
            // Layouts for two cells are made lying along x. A room of 2 by 1 therefore needs an
            // even number of quarter turns (0 or 2), and one of 1 by 2 an odd number (1 or 3).
            ASSERT_TRUE(cells != 2 || room->rotate % 2 == (room->sizeY == 2)) << "its layout lies across it";
        }
        ASSERT_TRUE(battles >= style->normalRange[0] && battles <= style->normalRange[1]);
        ASSERT_TRUE(events >= style->eventRange[0] && events <= style->eventRange[1]);
        ASSERT_LE(large, style->normalSizeLimits[3]);
        ASSERT_EQ(rooms.front()->type, RoomStyle::Start);
        // The style decides how a layer ends: with a boss if it names some, otherwise with a plain
        // end room.
        ASSERT_EQ(rooms.back()->type, style->bossIds.empty() ? RoomStyle::End : RoomStyle::Boss);
    }
    EXPECT_THAT(log.errors, ElementsAre());
}

TEST_F(RoomGeneratorTest, RoomsThatAKeyAddsHaveTheirFight) {
    constexpr int OneMoreFight = 411;
    AssetBundleLoader::AnswerAssets();
    for (auto type : {Proto::DungeonTypePo::City, Proto::DungeonTypePo::Train})
        for (int seed = 1; seed <= 200; ++seed) {
            SCOPED_TRACE(seed);
            RandomMananger::Instance().Init(seed);
            auto run = MakeRun(RoomHelper::GenLayerStyles({1 + seed % 6}), {}, 1 + seed % 3, type);
            run->affixIds = {OneMoreFight};
            auto& generator = RoomGenerator::Instance();
            generator.Init(run, run->layerStyles[0]);
            // The plan has no fight of its own, so any battle room must come from the affix. It
            // goes between the two, which makes three rooms with the new one at index 1.
            generator.RoomDatas = {{.type = RoomStyle::Start}, {.type = RoomStyle::End}};
            // Must come before MapAllRooms, which makes rooms only from what is planned by then.
            generator.FixRoomDatasByAffix();
            generator.MapAllRooms();
            ASSERT_EQ(run->curLayer->rooms.size(), 3u);
            auto& added = *run->curLayer->rooms[1];
            ASSERT_EQ(added.type, RoomStyle::Battle);
            ASSERT_TRUE(added.enemyWaves && !added.enemyWaves->empty()) << added.sizeX << " by " << added.sizeY;
        }
    EXPECT_THAT(log.errors, ElementsAre());
}

// The smallest tables that still give a layer: one layout, number 7, for a single cell, and one
// kind of enemy wave. RoomStyle isn't written here, because each test brings its own.
struct SmallTables : RoomGeneratorTest {
    SmallTables() {
        world.WriteTable("RoomStruct", R"({"id": 1, "greatStyle": 1, "smallStyle": 1, "room1": [7]})");
        world.WriteTable("EventRoom", R"({"id": 3, "type": 3}, {"id": 4, "type": 9})");
        world.WriteTable("EnemyConfig", R"({"id": 1, "roomStyleIds": [1], "roomSize": 1, "layers": [1], "weight": 1,
                                            "Count": [1001, 2]})");
        world.WriteTable("LevelDifficulty", "");
        world.WriteTable("CityLevelDifficulty", "");
    }
    // Kinds of the rooms, by their first letters.
    static std::string Kinds() {
        // The letters are ambiguous: E is an event or the end, B a battle or a boss. The place in
        // the string tells them apart.
        std::string kinds;
        for (auto& room : RoomGenerator::Instance().RoomDatas)
            kinds += EnumNamesOf(room.type)[static_cast<int>(room.type)].name[0];
        return kinds;
    }
};

TEST_F(SmallTables, EventsAndFightsTakeTurnsAndTheSizesRunOut) {
    // The first style asks for 3 fights and 2 events, and has 3 rooms of one cell to give. The
    // second asks for 4 fights with the same 3 rooms, which can't be met.
    world.WriteTable("RoomStyle", R"({"id": 1, "greatStyle": 1, "normalRange": [3, 3], "normalWeights": [1, 0, 0, 0],
         "normalSizeLimits": [3, 0, 0, 0], "eventRange": [2, 2], "eventIds": [3, 4]},
        {"id": 2, "greatStyle": 1, "normalRange": [4, 4], "normalWeights": [1, 0, 0, 0],
         "normalSizeLimits": [3, 0, 0, 0], "eventRange": [0, 0]})");
    auto run = MakeRun({{.logicStyleId = 1, .greatStyle = 1, .smallStyle = 1}});
    auto& generator = RoomGenerator::Instance();
    generator.Init(run, run->layerStyles[0]);
    generator.CreateRoomDatas();
    // Start, event, battle, event, battle, battle, end: the kinds alternate until the events are
    // used up.
    EXPECT_EQ(Kinds(), "SEBEBBE");
    generator.MapAllRooms();
    EXPECT_EQ(run->curLayer->rooms[1]->eventData->eventId, 3) << "the other one is of no kind that there is";
    EXPECT_EQ(run->curLayer->rooms[2]->elementId, 7);
    EXPECT_EQ(run->curLayer->rooms[2]->floorId, 1) << "no list, no choice";

    generator.Init(run, {.logicStyleId = 2, .greatStyle = 1, .smallStyle = 1});
    // With the sizes used up after three of four fights, it throws instead of delivering a shorter
    // layer.
    EXPECT_THROW(generator.CreateRoomDatas(), std::runtime_error);
}

TEST_F(SmallTables, DungeonsBelowTheCityFollowTheirKind) {
    world.WriteTable("RoomStyle", R"({"id": 1, "greatStyle": 1})");
    world.WriteTable("CityCopy", R"({"id": 1, "type": 1, "size": [1]}, {"id": 2, "type": 10}, {"id": 3, "type": 7},
                                    {"id": 4, "type": 4}, {"id": 5, "type": 9})");
    auto run = MakeRun({{.logicStyleId = 1, .greatStyle = 1, .smallStyle = 1}}, {}, 0, Proto::DungeonTypePo::City);
    auto& generator = RoomGenerator::Instance();
    // `roomNum` is 2 in each case, but only the first kind of dungeon follows it: "SBBE" has two
    // fights and the end. With a boss the last letter is his room in place of the end, so "SBBB"
    // is two fights and a boss, and "SB" goes straight to him.
    struct {
        int id, boss;
        const char* kinds;
    } cases[] = {{1, 0, "SBBE"}, {1, 7001, "SBBB"}, {2, 7001, "SB"}, {3, 0, "SEE"}, {4, 0, "S"}, {5, 0, "SNE"}};
    for (auto& [id, boss, kinds] : cases) {
        generator.Init(run, run->layerStyles[0]);
        OpenCity::CopyVo copy;
        copy.id = id;
        copy.roomNum = 2;
        copy.bossId = boss;
        generator.CreateCopyRoomDatas(copy, 1);
        EXPECT_EQ(Kinds(), kinds) << id;
        // The boss id is kept in the last room, and is 0 there when the dungeon has none.
        EXPECT_EQ(generator.RoomDatas.back().bossId, boss);
    }
}

} // namespace
} // namespace Tessar
