/*
 * Checks how drop entries are read from text and how special areas are ordered by size. Both are
 * plain values, so no world is needed.
 */
#include <gmock/gmock.h>

#include "app/data/city_config.h"
#include "app/data/drop_tables.h"

namespace Tessar {
namespace {

TEST(DropItemConfig, ReadsItemCountAndWeight) {
    // The fourth field is surplus and is ignored.
    auto config = DropItemConfig::ParseFrom("5002_2_70_9");
    EXPECT_EQ(config.itemId, 5002);
    EXPECT_EQ(config.itemNum, 2);
    EXPECT_EQ(config.itemWeight, 70);
}

TEST(DropItemConfig, RefusesEntriesThatAreNoGoods) {
    for (std::string entry : {"5001_1", ""})
        EXPECT_THAT([&] { DropItemConfig::ParseFrom(entry); },
                    testing::ThrowsMessage<std::exception>("error config for " + entry));
    // Enough fields, but one is no number or empty. That fails in the conversion, with another
    // exception than a missing field.
    EXPECT_THROW(DropItemConfig::ParseFrom("5001_1_many"), std::invalid_argument);
    EXPECT_THROW(DropItemConfig::ParseFrom("5001__3"), std::invalid_argument);
}

TEST(SpeicalAreaInfo, SortsLargeAreasFirst) {
    SpeicalAreaInfo square, row, column;
    square.width = square.height = 2;
    row.width = column.height = 3;
    row.height = column.width = 1;
    // Areas are 2 x 2 = 4 against 3 x 1 = 3, and the larger one sorts first. Shape doesn't matter:
    // row and column are equal.
    EXPECT_EQ(square.CompareTo(row), -1);
    EXPECT_EQ(row.CompareTo(square), 1);
    EXPECT_EQ(row.CompareTo(column), 0);
}

} // namespace
} // namespace Tessar
