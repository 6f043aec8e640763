// What panels are built from: methods that buttons call, lists of cells, texts that size their object, colours by name.

#include "platform/assets/palette.h"
#include "platform/ui/button.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/fit_text.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_group.h"
#include "tests/platform/canvas_test.h"
#include "tests/support/log_capture.h"

namespace platform {
namespace {

// Counts its calls, so a test can tell one click from none or two. METHODS lists the method under
// the name that a button's "click" gives.
struct Box : Component {
    int opened = 0;
    void OpenBox() { ++opened; }
    FIELDS_OF(Box, Component)
    METHODS(Box, OpenBox)
};
// The label is filled in from the prefab, where "label" is the path of a child with a Text.
struct NameCell : Component {
    Ref<Text> label;
    FIELDS_OF(NameCell, Component, label)
};

using PanelBlocksTest = CanvasTest;

TEST_F(PanelBlocksTest, AButtonCallsTheMethodOfWhatItStandsOn) {
    LogCapture log;
    // The key sits two levels below the object with the Box, and the one between has no such
    // method, so the search must go on upwards. Nothing above the lost button has an OpenBox.
    Show(R"({"name": "box", "Box": {}, "children": [{"name": "lid", "children": [
                {"name": "key", "size": [100, 100], "Image": {}, "Button": {"click": "OpenBox"}}]}]},
            {"name": "lost", "anchor": "right", "size": [100, 100], "Image": {}, "Button": {"click": "OpenBox"}})");
    touch.Tap("Canvas/box/lid/key");
    EXPECT_EQ(Get<Box>("box")->opened, 1);
    EXPECT_TRUE(log.errors.empty());
    touch.Tap("Canvas/lost");
    // The tap that finds no method is told once, and the test goes on.
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(PanelBlocksTest, FingersMayMissASmallButtonButNotForANeighbour) {
    Show(R"({"name": "back", "Image": {}},
            {"name": "a", "at": [-30, 0], "size": [40, 40], "Image": {}, "Button": {}},
            {"name": "b", "at": [30, 0], "size": [40, 40], "Image": {}, "Button": {}},
            {"name": "lid", "at": [0, 200], "size": [300, 300], "Image": {}})");
    // Turns canvas units from the middle into window pixels. Something must lie under the point,
    // as the result is asked for its name.
    auto hit = [&](Vector2 at) {
        return ui::HitTest(window::Size() / 2.0f + at * canvas->GetComponent<Canvas>()->PixelsPerUnit())->name();
    };
    // The button ends at y = -20, so this is a miss by 15 that still counts. Further down, at -45,
    // the miss is 25 and the image behind gets it.
    EXPECT_EQ(hit({-30, -35}), "a");
    EXPECT_EQ(hit({15, 0}), "b"); // a's reach ends where b begins
    EXPECT_EQ(hit({-15, 0}), "a");
    EXPECT_EQ(hit({-30, -45}), "back");
    // The lid is 300 high, so its lower edge comes down to y = 22. The point at 35 is 15 above the
    // button's edge, near enough for a finger, but now under the lid.
    Get<RectTransform>("lid")->SetAnchoredPosition({0, 172});
    EXPECT_EQ(hit({-30, 35}), "lid"); // what lies over it wins
}

TEST_F(PanelBlocksTest, AListShowsAsManyCellsAsThereAreEntries) {
    world.Write("Assets/Res/Cell.prefab", R"({"name": "cell", "size": [50, 50], "NameCell": {"label": "label"},
                                              "children": [{"name": "label", "Text": {}}]})");
    Show(R"({"name": "none"},
            {"name": "list", "CellList": {"cell": "Cell.prefab", "empty": "../none"}, "GridLayout": {}})");
    auto list = Get<CellList>("list");
    // Fills the list and returns the texts that can be seen. Cells left over from a longer filling
    // must not be among them.
    auto fill = [&](std::vector<std::string> names) {
        list->Fill(names, [](NameCell& cell, const std::string& name) { cell.label->text = name; });
        std::vector<std::string> shown;
        for (auto& text : list->gameObject()->GetComponentsInChildren<Text>()) shown.push_back(text->text);
        return shown;
    };
    EXPECT_THAT(fill({"a", "b", "c"}), testing::ElementsAre("a", "b", "c"));
    EXPECT_THAT(fill({"d"}), testing::ElementsAre("d"));
    EXPECT_FALSE(Get<RectTransform>("none")->gameObject()->activeSelf());
    EXPECT_THAT(fill({}), testing::IsEmpty());
    EXPECT_TRUE(Get<RectTransform>("none")->gameObject()->activeSelf());
    EXPECT_THAT(fill({"e", "f"}), testing::ElementsAre("e", "f"));
    // The fillings had 3, 1, 0 and 2 entries, so three cells are enough when they are hidden and
    // used again.
    EXPECT_EQ(list->transform()->ChildCount(), 3);
}

TEST_F(PanelBlocksTest, AnObjectIsAsWideAsItsWordsInTheSameFrame) {
    Show(R"({"name": "row", "size": [600, 50], "HorizontalLayout": {"centered": true}, "children": [
                {"name": "tag", "size": [10, 30], "FitText": {"text": "words", "padding": 10}, "children": [
                    {"name": "words", "Text": {"fontSize": 20}}]},
                {"name": "next", "size": [20, 50]}]})");
    Get<Text>("row/tag/words")->text = "折扣折扣";
    // Called directly, with no frame in between: the row must ask for the tag's new width itself
    // rather than use the one from the last frame.
    Get<HorizontalLayout>("row")->Arrange();
    auto tag = Get<RectTransform>("row/tag"), next = Get<RectTransform>("row/next");
    // Four characters of 20 make 80, and the padding of 10 on both sides makes 100.
    EXPECT_NEAR(tag->size().x, 100, 1);
    // Half of the tag and half of its neighbour lie between the middles: 50 + 10 = 60.
    EXPECT_NEAR(next->anchoredPosition.x - tag->anchoredPosition.x, 60, 1);
    EXPECT_NEAR(next->anchoredPosition.y, tag->anchoredPosition.y, 0.1f); // both in the row's middle
}

TEST_F(PanelBlocksTest, EveryScreenShowsAtLeastTheReferenceSize) {
    Show("");
    auto size = canvas->GetComponent<Canvas>()->size();
    EXPECT_GE(size.x, 1279.9f);
    EXPECT_GE(size.y, 719.9f);
    // One side fits the reference of 1280 by 720 exactly and the other may be larger; a window of
    // 4 to 3 gives 1280 by 960.
    EXPECT_TRUE(size.x < 1280.1f || size.y < 720.1f);
}

TEST_F(PanelBlocksTest, ColoursHaveNames) {
    world.Write("Assets/Res/Prefabs/UI/Colors.json",
                R"({"colors": {"main": "#ff8000"}, "instead": {"#0000ff": "main"}})");
    EXPECT_EQ(palette::Find("main")->r, 1);
    EXPECT_FLOAT_EQ(palette::Find("main/60")->a, 0.6f);
    // In turn: an unknown name, a percentage that is empty, above 100 or not a number, and a
    // colour with too few digits. Each finds nothing rather than falling back to "main".
    for (auto* wrong : {"mian", "main/", "main/160", "main/6o", "#12"}) EXPECT_FALSE(palette::Find(wrong)) << wrong;
    auto readable = palette::Readable({0, 0, 1, 0.5f});
    // Blue is listed under "instead" and becomes main, whose red is full, while the alpha of 0.5
    // stays that of the colour passed in.
    EXPECT_EQ(readable.r, 1);
    EXPECT_EQ(readable.a, 0.5f);
}

} // namespace
} // namespace platform

RECORD(platform::Box)
RECORD(platform::NameCell)
