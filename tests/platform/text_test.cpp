/*
 * Checks how TextLayout breaks, marks and measures text, and how TakeLetter reads broken UTF-8.
 * Lines() turns a layout back into strings, so that breaks can be compared as plain text, while
 * the test of marks looks at the single letters. The last test needs a world, since a Text
 * component belongs to a scene object.
 */
#include "platform/ui/text.h"

#include <gmock/gmock.h>

#include "platform/scene/object.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;

// Each letter of the layout knows the byte where it begins in the source. TakeLetter cuts one
// letter off the front of the rest, so the loss in size is that letter's length in bytes, such as
// 3 for 武.
std::vector<std::string> Lines(std::string_view text, float width, TextStyle style = {.size = 20}) {
    TextLayout layout(text, style, width);
    std::vector<std::string> lines;
    for (auto& line : layout.lines) {
        lines.emplace_back();
        for (size_t i = line.first; i < line.end; ++i) {
            auto from = static_cast<size_t>(layout.letters[i].at);
            auto rest = text.substr(from);
            TakeLetter(rest);
            lines.back() += text.substr(from, text.size() - from - rest.size());
        }
    }
    return lines;
}

TEST(TextLayoutTest, LinesBreakWhereReadersExpectIt) {
    EXPECT_THAT(Lines("武器强化孔数最高", 80), ElementsAre("武器强化", "孔数最高")); // exactly four letters of 20
    EXPECT_THAT(Lines("武器强化，孔数", 80), ElementsAre("武器强", "化，孔数"));     // no line begins with a comma
    EXPECT_THAT(Lines("是否《组件》", 60), ElementsAre("是否", "《组", "件》"));     // or ends with an opening sign
    EXPECT_THAT(Lines("press any key", 100), ElementsAre("press any ", "key"));      // words stay whole
    EXPECT_THAT(Lines("unbreakable", 50), testing::SizeIs(testing::Gt(1)));          // unless they can't
    EXPECT_THAT(Lines("a\n\nb", 50), ElementsAre("a", "", "b"));
    EXPECT_THAT(Lines("武器强化", 20, {.size = 20, .wrap = false}), ElementsAre("武器强化"));
    EXPECT_THAT(Lines("", 50), ElementsAre(""));
    // Nine letters of 20 need 180, more than the 170 there are. Filling the first line would leave
    // a single sign for the second; balanced, they come out as 5 and 4.
    EXPECT_THAT(Lines("有埋伏！是掠夺者！", 170, {.size = 20, .balanced = true}),
                ElementsAre("有埋伏！是", "掠夺者！"));
    EXPECT_THAT(Lines("开火了，快闪开！", 80, {.size = 20, .balanced = true}), ElementsAre("开火了，", "快闪开！"));
    EXPECT_THAT(Lines("有埋伏！", 170, {.size = 20, .balanced = true}), ElementsAre("有埋伏！"));
}

TEST(TextLayoutTest, MarksColourAndSizeTheLettersBetweenThem) {
    // A width of 0 sets no limit. The marks take no place among the letters, which leaves the five
    // from a to e.
    TextLayout layout("a<color=#ff0000>b<size=40>c</size></color>d<b>e</b>", {.size = 20}, 0);
    ASSERT_EQ(layout.letters.size(), 5u);
    EXPECT_EQ(layout.letters[0].color.a, -1); // the text's own
    EXPECT_EQ(layout.letters[1].color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(layout.letters[2].color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(layout.letters[2].size, 40);
    EXPECT_EQ(layout.letters[3].size, 20);
    EXPECT_EQ(layout.letters[3].color.a, -1);
    EXPECT_TRUE(layout.letters[4].bold);
    // What is no mark is shown as written.
    for (auto text : {"1 < 2", "<color=nonsense>", "</b>", "<size=0>", "<color", "<i>"})
        EXPECT_EQ(Lines(text, 0), std::vector<std::string>{text});
    EXPECT_THAT(Lines("<b>x</b>", 0, {.size = 20, .marks = false}), ElementsAre("<b>x</b>"));
}

TEST(TextLayoutTest, BrokenTextNeitherCrashesNorLosesTheRest) {
    // The literals are split because a and b are hex digits and would otherwise belong to the
    // escape before them. The cases are a byte that can't begin a letter, three-byte and four-byte
    // letters cut short, and an overlong zero.
    for (std::string_view text : {"\xff"
                                  "ab",
                                  "\xe4\xbd"
                                  "ab",
                                  "\xc0\x80", "ab\xf0\x9f"}) {
        // TakeLetter must take at least one byte even of broken text, or the loop below would not
        // end.
        auto rest = text;
        std::u32string letters;
        while (!rest.empty()) letters += TakeLetter(rest);
        EXPECT_NE(letters.find(0xfffd), letters.npos);
        if (text.ends_with("ab")) {
            EXPECT_TRUE(letters.ends_with(U"ab"));
        }
    }
}

TEST(TextLayoutTest, TextsAreMeasuredWithoutADisplay) {
    World world;
    EXPECT_FLOAT_EQ(MeasureText("四个汉字", {.size = 30}).x, 120);
    EXPECT_LT(MeasureText("iiii", {.size = 30}).x, 60);
    auto text = SceneObject::Create("text")->AddComponent<Text>();
    text->rectTransform()->SetSize({100, 30});
    text->text = "四个汉字";
    text->bestFit = true;
    EXPECT_EQ(text->TextSize(), Vector2(96, 30)); // letters of 24
    // Fitting this box would take tiny letters, so the search stops at minSize.
    text->rectTransform()->SetSize({50, 10});
    EXPECT_FLOAT_EQ(text->Layout().letters[0].size, text->minSize);
}

} // namespace
} // namespace platform
