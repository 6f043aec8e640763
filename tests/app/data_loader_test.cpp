/*
 * Asks DataLoader for rows of JSON tables that the tests write into a test World. Tables are
 * written before the first getter that reads them, and the rows that come back are compared as ids
 * in order. Errors are compared as the whole captured list, so an extra message fails a test as
 * much as a missing one.
 */
#include <gmock/gmock.h>

#include "app/data/data_loader.h"
#include "app/data/drop_tables.h"
#include "app/data/item_tables.h"
#include "app/resource_manager.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

using testing::ElementsAre;

struct DataLoaderTest : testing::Test {
    template <class Rows> static std::vector<int> Ids(const Rows& rows) {
        std::vector<int> ids;
        for (auto& row : rows) ids.push_back(row->id);
        return ids;
    }

    World world;
    LogCapture log;
    DataLoader& data = DataLoader::Instance();
};

TEST_F(DataLoaderTest, KeepsTheOrderOfTheFileAndTheFirstRowOfAnId) {
    world.WriteTable(
        "Item", R"({"id": 30, "name": "刀", "traderOut": true, "unknown": 1}, {"id": 7}, {"id": 30, "name": "枪"})");
    EXPECT_THAT(Ids(data.GetItem()), ElementsAre(30, 7));
    EXPECT_EQ(data.GetItem(30)->name, "刀");
    EXPECT_TRUE(data.GetItem(30)->traderOut);
    EXPECT_EQ(data.GetItem(8), nullptr);
    EXPECT_THAT(log.errors, ElementsAre("Item already exist key:30"));
}

TEST_F(DataLoaderTest, AMissingTableIsEmptyAndToldOnce) {
    EXPECT_EQ(data.GetWeapon(1), nullptr);
    EXPECT_TRUE(data.GetWeapon().empty());
    EXPECT_THAT(log.errors, ElementsAre("SyncLoad Object Error, Path = Assets/Res/Data/Weapon.json"));
}

TEST(MalformedTables, AreEmptyAndNameFileAndPlace) {
    struct {
        const char* rows;
        // Start of the expected message. Places count from 0: array/1/affixIds/1 is the "two" in
        // the second row. The bad id of the third row goes unreported, and the good first row is
        // lost too.
        const char* place;
    } cases[] = {
        {R"({"id": 1}, {"id": 2, "affixIds": [1, "two"]}, {"id": "three"})",
         "Data/Weapon.json at array/1/affixIds/1: expected a number"},
        {R"({"id": 1}, {"id" 2})", "Data/Weapon.json: "},
        {R"(5)", "Data/Weapon.json at array/0: expected a WeaponCo"},
    };
    for (auto& c : cases) {
        World world;
        LogCapture log;
        world.WriteTable("Weapon", c.rows);
        EXPECT_TRUE(DataLoader::Instance().GetWeapon().empty()) << c.rows;
        EXPECT_THAT(log.errors, ElementsAre(testing::StartsWith(c.place)));
    }
}

TEST_F(DataLoaderTest, FiltersItemsForVendors) {
    world.WriteTable("Item", R"({"id": 1, "level": 3, "traderOut": true}, {"id": 2, "level": 3},
                     {"id": 3, "level": 4, "traderOut": true},
                     {"id": 4, "level": 5, "traderOut": true})");
    EXPECT_THAT(Ids(data.GetTraderItems()), ElementsAre(1, 3, 4));
    // Both bounds belong to the range: 3 to 4 takes levels 3 and 4 but not 5, and a range turned
    // round, 5 to 3, takes nothing.
    EXPECT_THAT(Ids(data.GetCityTraderItems(3, 4)), ElementsAre(1, 3));
    EXPECT_THAT(Ids(data.GetCityTraderItems(3, 3)), ElementsAre(1));
    EXPECT_THAT(Ids(data.GetCityTraderItems(5, 3)), ElementsAre());
}

TEST_F(DataLoaderTest, FindsDropsByTheFirstRowThatFits) {
    world.WriteTable("Drop",
                     R"({"id": 1, "DropType": 2, "MonstrID": 5}, {"id": 2, "DropType": 1}, {"id": 3, "DropType": 1})");
    world.WriteTable("DropLayerWeight",
                     R"({"id": 1, "difficulty": 1, "layer": 2}, {"id": 2, "difficulty": 2, "layer": 1})");
    world.WriteTable("OpenWorldRoomCrateDrop", R"({"id": 4, "difficulty": 2, "layer": 1})");
    // Rows 2 and 3 both fit and the first wins; a row without MonstrID answers to 0.
    EXPECT_EQ(data.GetDropByTypeAndId(1, 0)->id, 2);
    EXPECT_EQ(data.GetDropByTypeAndId(1, 5), nullptr);
    // Row 1 holds the same numbers swapped, so mixing up difficulty and layer would find id 1.
    EXPECT_EQ(data.GetDropLayerWeight(2, 1)->id, 2);
    EXPECT_EQ(data.GetDropLayerWeight(2, 2), nullptr);
    EXPECT_EQ(data.GetWorldCratreDropByDiffAndLayer(2, 1)->id, 4);
}

} // namespace
} // namespace Tessar
