/*
 * Covers the small helpers for text, lists, events, table values and object copies. Most tests
 * call a static function and compare its result. The event test changes the handlers while they
 * run, the table test writes a row of its own, and the copy test brings its own asset type, whose
 * field list decides what is copied.
 */
#include <gmock/gmock.h>

#include "foundation/array_util.h"
#include "foundation/event_dispatcher.h"
#include "foundation/game_const.h"
#include "foundation/object_util.h"
#include "foundation/string_utils.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

TEST(StringUtils, JoinsPartsOfAllKinds) {
    EXPECT_EQ(StringUtils::Concat("GETGIFT", '_', 42), "GETGIFT_42");
    // Whole floats are written without a point, so 1.5, an empty text and 2.0 join to 1.52. The
    // integer needs more than 32 bits.
    EXPECT_EQ(StringUtils::Concat(std::string("a"), -5'000'000'000, 1.5f, "", 2.0f), "a-50000000001.52");
    EXPECT_EQ(StringUtils::Concat(100'000.0f, '|', 1e-6f), "100000|0.000001");
    EXPECT_EQ(StringUtils::Concat("x", platform::Vector2(1, -0.5f)), "x{1,-0.5}");
    // Sixteen bytes make 32 lower-case digits with leading zeros: 00ab for the first two, then 28
    // zeros.
    EXPECT_EQ(StringUtils::Concat(StringUtils::Hash{0, 0xAB}), "00ab" + std::string(28, '0'));
    std::string& sb = StringUtils::Begin();
    StringUtils::PrintIndent(sb, 2);
    EXPECT_EQ(StringUtils::End(sb), "    ");
    // End hands the text out and empties the buffer that Begin lent, so the next user starts with
    // nothing in it.
    EXPECT_EQ(sb, "");
}

TEST(StringUtils, ReplacesEveryOccurrence) {
    // The replacement contains the searched text, so what was put in must not be searched again.
    EXPECT_EQ(StringUtils::TextReplace("aXbX", "X", "XX"), "aXXbXX");
    EXPECT_EQ(StringUtils::TextReplace("ab", "X", "Y"), "ab");
    EXPECT_EQ(StringUtils::TextReplace({}, "X", "Y"), "");
}

TEST(ArrayUtil, FindsFirstAndLast) {
    std::vector<int> list{3, 5, 3};
    EXPECT_EQ(ArrayUtil::FindIndex(list, 3), 0);
    EXPECT_EQ(ArrayUtil::FindLastIndex(list, 3), 2);
    EXPECT_EQ(ArrayUtil::FindLastIndex(list, 4), -1);
    EXPECT_EQ(ArrayUtil::FindIndex(std::vector<int>{}, 4), -1);
    EXPECT_TRUE(ArrayUtil::IntExist(list, 5));
    EXPECT_FALSE(ArrayUtil::IntExist({}, 5));
}

TEST(EventDispatcher, RunsACopyOfItsHandlers) {
    Event::EventDispatcher events;
    using Event::EventType;
    std::string ran;
    Event::EventDispatcher::Handler once;
    Event::EventDispatcher::Handler twice = [&](const std::any& param) { ran += std::any_cast<std::string>(param); };
    once = [&](const std::any&) {
        ran += "once ";
        events.Remove(EventType::BuffUpdate, once);
        events.Add(EventType::BuffUpdate, [&](const std::any&) { ran += "new "; });
    };
    events.Add(EventType::BuffUpdate, once);
    events.Add(EventType::BuffUpdate, twice);
    events.Add(EventType::BuffUpdate, twice);
    events.Execute(EventType::BuffUpdate, std::string("x "));
    // Changes made during a run count from the next one: the new handler is not heard yet. A
    // handler added twice runs twice.
    EXPECT_EQ(ran, "once x x ");
    events.Remove(EventType::BuffUpdate, twice);
    ran.clear();
    events.Execute(EventType::BuffUpdate, std::string("x "));
    events.Execute(EventType::HpUpdate, 1);
    // Removing a handler takes away one of its two entries, so it is still heard once.
    EXPECT_EQ(ran, "x new ");
    events.Remove(EventType::BuffUpdate);
    // A leftover handler would throw here, as it expects a string and gets a number.
    events.Execute(EventType::BuffUpdate, 1);
    EXPECT_EQ(ran, "x new ");
}

TEST(GameConst, KnowsTheProgressOfEachCity) {
    World world;
    world.WriteTable("CityProgress", R"({"id": 2, "totalExp": 500})");
    LogCapture log;
    EXPECT_EQ(GameConst::GetTotalWorldProgress(2), 500);
    // A city without a row counts as 100 and leaves an error in the log.
    EXPECT_EQ(GameConst::GetTotalWorldProgress(9), 100);
    EXPECT_THAT(log.errors, testing::ElementsAre("9世界难度未配置总进度值"));
}

struct Recipe : platform::Asset {
    std::string name;
    std::vector<int> amounts;
    int notListed = 0;
    FIELDS_OF(Recipe, platform::Asset, name, amounts)
};

TEST(ObjectUtil, CopiesWhatTheFieldsName) {
    Recipe recipe;
    recipe.name = "soup";
    recipe.amounts = {1, 2};
    recipe.notListed = 3;
    auto copy = Assets::Scripts::Util::ObjectUtil::Clone(recipe);
    auto& twin = dynamic_cast<Recipe&>(*copy);
    // Changed after the copy was made, so a shared list would show 5 in the twin.
    recipe.amounts[0] = 5;
    EXPECT_EQ(twin.name, "soup");
    EXPECT_THAT(twin.amounts, testing::ElementsAre(1, 2));
    // The field is missing from the list in FIELDS_OF, so the twin keeps the default and not the
    // 3.
    EXPECT_EQ(twin.notListed, 0);
}

} // namespace
} // namespace Tessar

RECORD(Tessar::Recipe)
