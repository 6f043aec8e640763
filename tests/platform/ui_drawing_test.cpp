/*
 * Shows widgets written as JSON and reads back what they put into the draw2d lists. The fixture
 * switches rendering on, Show builds the canvas, and Drawn() turns each batch into the rectangle
 * it covers, so that tests compare a few whole numbers instead of vertices. Colours, scissors and
 * pixels are read straight from the lists and textures. Changes made after Show need a world.Frame
 * before the lists have them.
 */
#include "platform/render/draw2d.h"
#include "platform/render/render.h"
#include "platform/scene/object.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "tests/platform/canvas_test.h"
#include "tests/support/log_capture.h"

namespace platform {
namespace {

using testing::ElementsAre;

struct UiDrawingTest : CanvasTest {
    UiDrawingTest() { render::SetActive(true); }
    // What each batch covers on the screen: left, bottom, right, top.
    std::vector<std::vector<int>> Drawn() {
        std::vector<std::vector<int>> all;
        auto& lists = draw2d::Drawn();
        for (auto& batch : lists.batches) {
            // Both start far beyond any screen, the wrong way round, so the first vertex replaces
            // them.
            Vector2 low{1e9f}, high{-1e9f};
            for (int i = 0; i < batch.indexCount; ++i) {
                // Goes through the indices, so a vertex that no triangle uses doesn't widen the
                // rectangle.
                auto at = lists.vertices[lists.indices[static_cast<size_t>(batch.firstIndex + i)]].position;
                low = glm::min(low, at), high = glm::max(high, at);
            }
            all.push_back({RoundToInt(low.x), RoundToInt(low.y), RoundToInt(high.x), RoundToInt(high.y)});
        }
        return all;
    }
};

TEST_F(UiDrawingTest, FillAmountsShowAPartFromTheirSide) {
    struct Case {
        const char* fill;
        std::vector<int> shown;
    };
    // A quarter of the width of 200 is 50, counted from the left if no side is given; a quarter of
    // the height of 100 is 25, so from the top it begins at 75. Radial shows the upper right
    // quarter, from the centre (100, 50) to the corner.
    for (auto& [fill, shown] : {Case{R"("fillAmount": 0.25)", {0, 0, 50, 100}},
                                Case{R"("fillAmount": 0.25, "fillFrom": "Right")", {150, 0, 200, 100}},
                                Case{R"("fillAmount": 0.25, "fillFrom": "Top")", {0, 75, 200, 100}},
                                Case{R"("fillAmount": 0.25, "fillFrom": "Radial")", {100, 50, 200, 100}}}) {
        Show(std::string(R"({"anchor": "bottom-left", "size": [200, 100], "Image": {)") + fill + "}}");
        EXPECT_THAT(Drawn(), ElementsAre(shown)) << fill;
        // Otherwise the next case would find the batches of this one, too.
        canvas->Destroy();
    }
    // Nothing to show means no batch at all, not an empty one.
    Show(R"({"Image": {"fillAmount": 0}})");
    EXPECT_THAT(Drawn(), ElementsAre());
}

TEST_F(UiDrawingTest, GroupsFadeAndMasksCutAllBelowThem) {
    Show(R"({"name": "group", "CanvasGroup": {"alpha": 0.5}, "children": [
        {"name": "mask", "anchor": "bottom-left", "at": [10, 10], "size": [50, 50], "Mask": {}, "children": [
            {"anchor": "bottom-left", "size": [100, 20], "Image": {"color": "#ff000080"}}]}]})");
    auto& lists = draw2d::Drawn();
    ASSERT_EQ(lists.batches.size(), 1u);
    // The image is 100 wide, the mask 50. The cut is left to the scissor, which is the mask's own
    // rectangle.
    EXPECT_EQ(lists.batches[0].scissor, (Rect{10, 10, 50, 50}));
    // The image's alpha of 0x80 is 128, and the group's 0.5 halves it to 64.
    EXPECT_EQ(lists.vertices[0].color, Color32(255, 0, 0, 64));
}

TEST_F(UiDrawingTest, SpritesComeFromAtlasesAndFiles) {
    world.Write("Assets/Res/Shapes.spriteatlas",
                R"({"sprites": [{"name": "box", "size": [40, 20], "border": [5, 5, 5, 5], "shapes": [{}]}]})");
    world.Write("Assets/Res/dot.png",
                R"({"size": [8, 8], "shapes": [{"shape": "Circle", "radius": 3, "color": "#00ff00"}]})");
    int asked = 0;
    atlases::SetProvider([&](const std::string& name) {
        ++asked;
        return assets::Load<SpriteAtlas>("Assets/Res/" + name + ".spriteatlas");
    });
    LogCapture log;
    Show(R"({"name": "box", "anchor": "bottom-left", "Image": {"sprite": "Shapes/box"}},
            {"name": "dot", "anchor": "bottom-left", "Image": {"sprite": "dot.png"}},
            {"name": "none", "Image": {"sprite": "Shapes/missing"}})");
    Get<Image>("box")->SetNativeSize();
    Get<Image>("dot")->SetNativeSize();
    world.Frame();
    // The dot of 8 by 8 lies in the same corner inside the box of 40 by 20, and the missing sprite
    // adds nothing.
    EXPECT_THAT(Drawn(), ElementsAre(std::vector{0, 0, 40, 20})); // both from one page, so drawn in one go
    // Two sprites name the atlas Shapes, but the provider is asked for it once.
    EXPECT_EQ(asked, 1);
    EXPECT_THAT(log.errors, ElementsAre("no sprite \"Shapes/missing\""));
    auto dot = Get<Image>("dot")->sprite.get();
    // An image of 8 pixels would end at 7, so the texture has more pixels than the sprite has
    // units. This one lies in the circle, (0, 0) outside of it.
    EXPECT_EQ(dot->texture->GetPixel(8, 8), Color32(0, 255, 0, 255));
    EXPECT_EQ(dot->texture->GetPixel(0, 0).a, 0);
}

TEST_F(UiDrawingTest, LettersStandInTheirCorner) {
    Show(R"({"name": "text", "anchor": "bottom-left", "size": [200, 100],
             "Text": {"text": "口", "fontSize": 40, "align": "LowerRight"}})");
    auto inked = Drawn().at(0);
    // A letter of 40 at the right edge of 200 has its ink between 160 and 200, and in the lower
    // half of the 100.
    EXPECT_GT(inked[0], 160);
    EXPECT_LE(inked[2], 200);
    EXPECT_GE(inked[1], 0);
    EXPECT_LT(inked[3], 50);
    Get<Text>("text")->align = TextAnchor::UpperLeft;
    // The text is laid out and drawn anew in the frame; until then Drawn() would give the old
    // corner.
    world.Frame();
    EXPECT_LT(Drawn().at(0)[2], 40);
    EXPECT_GT(Drawn().at(0)[1], 50);
}

} // namespace
} // namespace platform
