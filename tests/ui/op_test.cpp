/*
 * Runs the opening story in the whole game, from the start to the login panel. The story types
 * itself by the clock, so the tests let time pass and look at its text, its picture and the panel
 * that follows. Its end and a key both have to lead to the login.
 */
#include "app/players/hands.h"
#include "foundation/game_const.h"
#include "platform/prefs/prefs.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "platform/window/window.h"
#include "tests/support/whole_game.h"
#include "ui/ui.h"
#include "ui/ui_op.h"

namespace Tessar {
namespace {

using OpeningStory = WholeGame;

TEST_F(OpeningStory, IsTypedOnceAndLeadsToTheLogin) {
    Start(R"({"testMode": false})");
    Seconds(0.5f);
    auto panel = UI::Panel<UIOP>();
    ASSERT_TRUE(panel && panel->IsOpen());
    EXPECT_TRUE(panel->_storyText->text.starts_with("    由")) << panel->_storyText->text;
    Seconds(7);
    EXPECT_TRUE(panel->_storyText->text.ends_with("\n机器法则。")) << panel->_storyText->text;
    Seconds(24);
    EXPECT_FALSE(UI::IsOpened(UI::UIOP));
    EXPECT_TRUE(UI::IsOpened(UI::START));
    EXPECT_EQ(platform::prefs::GetInt(GamePlayerPrefs::SHOWOP), 1);
}

TEST_F(OpeningStory, CoversWindowsOfAllShapes) {
    Start(R"({"testMode": false})");
    Seconds(0.5f);
    auto panel = UI::Panel<UIOP>();
    auto stage = panel->_storyBgImg->transform()->parent();
    // One window is wider than 16:9 and one is narrower, so that both the width and the height get
    // their turn as the tight side.
    for (int width : {1720, 960}) {
        platform::window::Open({.width = width, .height = 720});
        for (int i = 0; i < 2; ++i) Frame();
        // The rect's size doesn't include the scale, so it is multiplied in.
        auto covered = stage->rect()->size() * stage->localScale().x, screen = panel->transform()->rect()->size();
        EXPECT_TRUE(covered.x >= screen.x && covered.y >= screen.y) << width;
    }
}

TEST_F(OpeningStory, CanBeSkippedByAKey) {
    Start(R"({"testMode": false})");
    Seconds(3);
    constexpr int Escape = 41;
    Hands::Press(Escape, true);
    // The key is held for one frame.
    Frame();
    Hands::Press(Escape, false);
    Seconds(1);
    EXPECT_FALSE(UI::IsOpened(UI::UIOP));
    EXPECT_TRUE(UI::IsOpened(UI::START));
    Seconds(40); // the story's own end doesn't come any more
    EXPECT_TRUE(UI::IsOpened(UI::START));
}

} // namespace
} // namespace Tessar
