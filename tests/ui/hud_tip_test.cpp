#include "ui/ui_hud_tip.h"

#include <gmock/gmock.h>
#include <set>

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
    auto text = platform::SceneObject::Create("Text", panel->transform());
    text->AddComponent<platform::Text>();
    auto tips = panel->AddComponent<UIHUDTip>();

    std::set<std::string> seen;
    for (int i = 0; i < 10; ++i) tips->ShowTip(std::to_string(i), {1, 1, 1, 1});
    size_t most = 0;
    for (int frame = 0; frame < 200; ++frame) { // 4 s
        world.Frame();
        auto rising = panel->GetComponentsInChildren<platform::Text>();
        most = std::max(most, rising.size());
        for (auto& tip : rising) seen.insert(tip->text);
    }
    EXPECT_EQ(seen.size(), 10u);
    EXPECT_THAT(most, testing::AllOf(testing::Ge(4u), testing::Le(6u)));
    EXPECT_EQ(panel->transform()->ChildCount(), static_cast<int>(most) + 1);
    EXPECT_THAT(panel->GetComponentsInChildren<platform::Text>(), testing::IsEmpty());
}

} // namespace
} // namespace Tessar
