/*
 * Reads JSON texts into records through their field tables and checks the values as well as the
 * messages about mistakes. Read makes a default record and lets the table fill it, while the
 * ReadContext carries the file's name and counts the problems, and a LogCapture keeps what was
 * told.
 */
#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include "platform/core/fields.h"
#include "tests/support/log_capture.h"

namespace platform {
namespace {

// The gap between Elite, which is 1, and Boss leaves numbers such as 5 that stand for no grade.
enum class Grade { Normal, Elite, Boss = 7 };
ENUM_NAMES(Grade, Normal, Elite, Boss)

struct Range {
    float min = 0, max = 1;
    FIELDS(Range, min, max)
};

struct Monster {
    int id = 0;
    Grade grade = Grade::Normal;
    Color color;
    std::vector<Range> ranges;
    // Monsters hold monsters, so reading has to work to any depth with the same table.
    std::vector<Monster> minions;
    FIELDS(Monster, id, grade, color, ranges, minions)
};

struct Chief : Monster {
    bool mounted = false;
    std::string title = "none";
    FIELDS_OF(Chief, Monster, mounted, title)
};

// A field that the text leaves out, or gets wrong, keeps the default it has here. Text that isn't
// JSON at all throws in parse and never reaches the context.
template <class T> T Read(const char* text, ReadContext& context) {
    T value;
    T::RecordFields().Read(&value, nlohmann::ordered_json::parse(text), context);
    return value;
}

TEST(Fields, ReadsInheritedNestedAndDefaultValues) {
    ReadContext context("chief.asset");
    auto chief = Read<Chief>(R"({"id": 3, "grade": "Boss", "mounted": true, "color": "#ff0000",
                                 "ranges": [{"min": 2}], "minions": [{"id": 4, "grade": 1}]})",
                             context);
    EXPECT_EQ(context.Problems(), 0);
    EXPECT_EQ(chief.id, 3);
    EXPECT_EQ(chief.grade, Grade::Boss);
    EXPECT_EQ(chief.color, (Color{1, 0, 0, 1}));
    EXPECT_TRUE(chief.mounted);
    EXPECT_EQ(chief.title, "none");
    ASSERT_EQ(chief.ranges.size(), 1u);
    EXPECT_EQ(chief.ranges[0].min, 2);
    // Only min was given, so max keeps the default of its own record, inside a list too.
    EXPECT_EQ(chief.ranges[0].max, 1);
    ASSERT_EQ(chief.minions.size(), 1u);
    EXPECT_EQ(chief.minions[0].grade, Grade::Elite);
}

TEST(Fields, NamesFileAndPlaceOfEachProblemAndKeepsTheDefault) {
    // Each text holds a single mistake. 3000000000 is a number but beyond an int's 2147483647, so
    // it is refused rather than wrapped. Places count from 0: minions/1 is the second minion.
    struct {
        const char* text;
        const char* message;
    } cases[] = {
        {R"({"idd": 1})", "m.asset: Monster has no field \"idd\""},
        {R"({"id": "one"})", "m.asset at id: expected a number"},
        {R"({"id": 3000000000})", "m.asset at id: expected a number"},
        {R"({"id": 1e10})", "m.asset at id: expected a number"},
        {R"({"grade": 5})", "m.asset at grade: expected one of Normal, Elite, Boss"},
        {R"({"grade": "Huge"})", "m.asset at grade: expected one of Normal, Elite, Boss"},
        {R"({"minions": [{}, {"ranges": [{"max": []}]}]})", "m.asset at minions/1/ranges/0/max: expected a number"},
        {R"({"color": "red"})", "m.asset at color: expected a colour"},
        {R"([])", "m.asset: expected a Monster"},
    };
    for (auto& c : cases) {
        LogCapture log;
        ReadContext context("m.asset");
        auto monster = Read<Monster>(c.text, context);
        EXPECT_EQ(context.Problems(), 1) << c.text;
        EXPECT_TRUE(log.HasError(c.message)) << c.text << " gave " << testing::PrintToString(log.errors);
        // Holds for the texts that tried to set id as well: a refused value leaves nothing behind.
        EXPECT_EQ(monster.id, 0);
    }
}

} // namespace
} // namespace platform

RECORD(platform::Range)
RECORD(platform::Monster)
RECORD(platform::Chief)
