/*
 * Sends ten tips at once to a panel built by hand and watches them for seven seconds of frames. It
 * checks that all of them appear, that few do so together, and that the panel keeps no widget for
 * each tip.
 */
#include "ui/ui_hud_tip.h"

#include <gmock/gmock.h>
#include <set>

#include "platform/core/time.h"
#include "platform/scene/object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/text.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

TEST(UIHUDTipTest, TipsRiseOneAfterTheOtherAndTheirTextsAreUsedAgain) {
    World world;
    auto canvas = platform::SceneObject::Create("Canvas");
    canvas->AddComponent<platform::Canvas>();
    auto panel = platform::SceneObject::Create("UIHUDTip", canvas->transform());
    auto plate = platform::SceneObject::Create("Tip", panel->transform());
    plate->AddComponent<platform::CanvasGroup>();
    platform::SceneObject::Create("Label", plate->transform())->AddComponent<platform::Text>();
    auto tips = panel->AddComponent<UIHUDTip>();

    // A tip stays for many frames; the set counts its text once, so ten entries mean that none was
    // lost.
    std::set<std::string> seen;
    for (int i = 0; i < 10; ++i) tips->ShowTip(std::to_string(i), {1, 1, 1, 1});
    size_t most = 0;
    // Tips have to move on by a clock that this scale doesn't stop.
    platform::time::SetScale(0);                // menus hold the game
    for (int frame = 0; frame < 350; ++frame) { // 7 s
        world.Frame();
        auto rising = panel->GetComponentsInChildren<platform::Text>();
        most = std::max(most, rising.size());
        for (auto& tip : rising) seen.insert(tip->text);
    }
    EXPECT_EQ(seen.size(), 10u);
    EXPECT_THAT(most, testing::AllOf(testing::Ge(2u), testing::Le(3u)));
    // Finished tips stay as children for the next ones: with 3 at most together there are 4
    // children, however many tips were shown.
    EXPECT_EQ(panel->transform()->ChildCount(), static_cast<int>(most) + 1);
    // Those children remain, but their texts are no longer found, so nothing is left on show.
    EXPECT_THAT(panel->GetComponentsInChildren<platform::Text>(), testing::IsEmpty());
}

} // namespace
} // namespace Tessar
