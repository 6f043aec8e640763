#include "app/run.h"
#include "foundation/game_const.h"
#include "platform/prefs/prefs.h"
#include "platform/scene/scene.h"
#include "platform/ui/text.h"
#include "tests/support/log_capture.h"
#include "tests/support/stored_data.h"
#include "ui/ui.h"
#include "ui/ui_op.h"

#include <gmock/gmock.h>

namespace Tessar {
namespace {

TEST(OpeningStory, IsTypedOnceAndLeadsToTheLogin) {
    LogCapture log;
    StoredData stored;
    GameRun game({}, R"({"testMode": false})");
    auto play = [&](float seconds) {
        for (int frame = 0; frame < seconds * 30; ++frame) game.engine().Frame(1 / 30.0f);
    };
    play(0.5f);
    auto panel = UI::Panel<UIOP>();
    ASSERT_TRUE(panel && panel->IsOpen());
    EXPECT_TRUE(panel->_storyText->text.starts_with("    由")) << panel->_storyText->text;
    play(7);
    EXPECT_TRUE(panel->_storyText->text.ends_with("\n机器法则。")) << panel->_storyText->text;
    play(24);
    EXPECT_FALSE(UI::IsOpened(UI::UIOP));
    EXPECT_TRUE(UI::IsOpened(UI::START));
    EXPECT_EQ(platform::prefs::GetInt(GamePlayerPrefs::SHOWOP), 1);
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

} // namespace
} // namespace Tessar
