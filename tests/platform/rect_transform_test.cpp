/*
 * Checks how rectangles are laid out from anchors, margins, pivots and sizes, and how they react
 * to a resized or changed parent. Make writes a JSON template into the world and returns an
 * instance of it; Place then measures a child against the outermost rectangle. Expected numbers
 * are left, bottom, width and height, with y running upwards.
 */
#include "platform/ui/rect_transform.h"

#include <gmock/gmock.h>

#include "platform/assets/template.h"
#include "tests/support/log_capture.h"
#include "tests/support/world.h"

namespace platform {
namespace {

using testing::ElementsAre;

struct RectTransformTest : testing::Test {
    World world;
    Ref<SceneObject> Make(std::string json) {
        // Outlasts the single test, so that no two templates share a path and none can be taken
        // for one loaded earlier.
        static int number = 0;
        auto path = "Assets/Res/Panel" + std::to_string(++number) + ".prefab";
        world.Write(path, std::move(json));
        return assets::Load<Template>(path)->Instantiate();
    }
    // The rectangle of a child, as seen from the lower left corner of the outermost one.
    std::vector<float> Place(Ref<SceneObject> root, std::string_view path) {
        // The path must exist, as the result is used unchecked. A rect is relative to its object's
        // position, so the two positions are subtracted before the corners are; this holds while
        // nothing is turned or scaled.
        auto child = root->transform()->Find(path);
        auto rect = child->rect()->rect();
        auto corner = child->position() - root->transform()->position();
        auto outer = root->transform()->rect()->rect();
        return {corner.x + rect.x - outer.x, corner.y + rect.y - outer.y, rect.width, rect.height};
    }
};

TEST_F(RectTransformTest, TemplatesPlaceChildrenByTheirLayoutKeys) {
    auto panel = Make(R"({"size": [400, 200], "children": [
        {"name": "fills"},
        {"name": "corner", "anchor": "top-left", "at": [10, -20], "size": [50, 30]},
        {"name": "middle", "size": [100, 50]},
        {"name": "pivot", "anchor": "bottom-left", "pivot": [0.5, 0.5], "size": [20, 20]},
        {"name": "margin", "margin": [10, 20, 30, 40], "children": [
            {"name": "bar", "anchor": "stretch-bottom", "margin": 5, "at": [0, 3], "size": [0, 10]}]},
        {"name": "numbers", "anchor": [0.25, 0, 0.5, 1]}
    ]})");
    EXPECT_THAT(Place(panel, "fills"), ElementsAre(0, 0, 400, 200));
    // From the top edge at 200, 20 down and 30 high gives a lower edge of 150.
    EXPECT_THAT(Place(panel, "corner"), ElementsAre(10, 150, 50, 30));
    // With only a size it is centred: (400 - 100) / 2 = 150 and (200 - 50) / 2 = 75.
    EXPECT_THAT(Place(panel, "middle"), ElementsAre(150, 75, 100, 50));
    // The pivot, its middle, sits on the panel's corner, so half of its 20 lies outside.
    EXPECT_THAT(Place(panel, "pivot"), ElementsAre(-10, -10, 20, 20));
    // Margins go left, top, right, bottom: width 400 - 10 - 30 = 360, height 200 - 20 - 40 = 140,
    // lower edge at 40.
    EXPECT_THAT(Place(panel, "margin"), ElementsAre(10, 40, 360, 140));
    // The margin of 5 acts only along the stretched direction: 10 + 5 = 15 and 360 - 10 = 350.
    // Vertically "at" and "size" count, so 40 + 3 = 43.
    EXPECT_THAT(Place(panel, "margin/bar"), ElementsAre(15, 43, 350, 10));
    // The four numbers are the lower left and upper right anchor as fractions: 0.25 to 0.5 of 400
    // is 100 to 200.
    EXPECT_THAT(Place(panel, "numbers"), ElementsAre(100, 0, 100, 200));
}

TEST_F(RectTransformTest, ChildrenFollowTheSizeOfTheirParent) {
    auto panel = Make(R"({"size": [400, 200], "children": [
        {"name": "right", "anchor": "right", "at": [-10, 0], "size": [50, 50], "children": [{"name": "inner"}]},
        {"name": "fills", "margin": 20}]})");
    Place(panel, "right/inner"); // was read before, so that it must notice
    panel->transform()->rect()->SetSize({600, 300});
    // 600 - 10 - 50 = 540 and (300 - 50) / 2 = 125. The inner one has no keys and so fills its
    // resized parent.
    EXPECT_THAT(Place(panel, "right/inner"), ElementsAre(540, 125, 50, 50));
    EXPECT_THAT(Place(panel, "fills"), ElementsAre(20, 20, 560, 260));
}

TEST_F(RectTransformTest, LocalAndAnchoredPositionAgree) {
    auto panel = Make(R"({"size": [400, 200], "children": [
        {"name": "a", "anchor": "top-right", "at": [-5, -5], "size": [10, 10]}]})");
    auto a = panel->transform()->Find("a");
    // The local position counts from the panel's middle and the anchored one from its top right
    // corner at (200, 100), hence 200 - 5 and 100 - 5.
    EXPECT_EQ(a->localPosition(), Vector3(195, 95, 0));
    a->SetLocalPosition({100, 0, 0});
    EXPECT_EQ(a->rect()->anchoredPosition, Vector2(-100, -100));
    a->rect()->SetAnchoredPosition({0, 0});
    EXPECT_EQ(a->localPosition(), Vector3(200, 100, 0));
}

TEST_F(RectTransformTest, ANewParentKeepsEitherTheLayoutOrTheVisiblePlace) {
    auto panel = Make(R"({"size": [400, 200], "children": [
        {"name": "small", "anchor": "bottom-left", "size": [100, 100], "children": [
            {"name": "icon", "margin": 10}]}]})");
    auto icon = panel->transform()->Find("small/icon");
    // By default the visible place is kept, so the offsets are recalculated: 80 by 80 stays 80 by
    // 80 in a panel of 400 by 200.
    icon->SetParent(panel->transform());
    EXPECT_THAT(Place(panel, "icon"), ElementsAre(10, 10, 80, 80));
    icon->SetParent(panel->transform()->Find("small"));
    EXPECT_THAT(Place(panel, "small/icon"), ElementsAre(10, 10, 80, 80));
    // With false the layout is kept instead: the margin of 10 now applies to the whole panel,
    // giving 380 by 180.
    icon->SetParent(panel->transform(), false);
    EXPECT_THAT(Place(panel, "icon"), ElementsAre(10, 10, 380, 180));
}

TEST_F(RectTransformTest, WrongLayoutKeysAreNamed) {
    LogCapture log;
    // Both keys are wrong and both must be named, so reading may not stop at the first.
    Make(R"({"anchor": "middle", "size": 3})");
    EXPECT_TRUE(log.HasError("at anchor: expected"));
    EXPECT_TRUE(log.HasError("at size: expected two numbers"));
}

} // namespace
} // namespace platform
