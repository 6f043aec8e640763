// Plays the game's start as a person would: from the first scene into the hall, and a few steps there.

#include "app/scene_main.h"
#include "hall/hall.h"
#include "net/server_time.h"
#include "tests/support/in_the_hall.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

using StartTest = WholeGame;

TEST_F(StartTest, TheDrillBringsTheHeroIntoTheHall) {
    Start();
    LoadInto("home");
    Seconds(2);
    ASSERT_TRUE(GameContext::hero);
    // The hero is there and the mask is gone after two seconds, but his model stays hidden until
    // the later check.
    EXPECT_FALSE(UI::IsOpened(UI::UIMASK));
    EXPECT_TRUE(UI::IsOpened(UI::MAIN));
    EXPECT_FALSE(GameContext::hero->UnitModel->activeSelf());
    Seconds(2);
    EXPECT_TRUE(GameContext::hero->UnitModel->activeSelf());
    EXPECT_TRUE(GameContext::hero->EnableInput());
    EXPECT_EQ(GameContext::curScene, SceneType::Hall);
}

TEST_F(StartTest, AQuitLeavesNothingForTheNextGame) {
    // The second round runs in the same process, so whatever the first left in static members
    // would show up in it.
    for (int round = 0; round < 2; ++round) {
        Start();
        EXPECT_FALSE(GameContext::hero);
        EXPECT_FALSE(UI::sceneObject);
        EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
        auto hero = GameContext::hero;
        // Gives the server time a value, so the check after the reset has something to lose.
        ServerTime::SetLoginServerTime(Now);
        game.reset();
        // The local reference still exists, but it reads as empty because its object was destroyed
        // with the game.
        EXPECT_FALSE(hero);
        EXPECT_FALSE(ServerTime::Exist());
        EXPECT_FALSE(GameContext::hero);
        EXPECT_FALSE(GameContext::game);
        EXPECT_FALSE(GameContext::NetClient);
    }
}

using FirstSteps = InTheHall;

TEST_F(FirstSteps, TheHeroWalksAndStopsAtWalls) {
    auto from = hero->transform()->position();
    Key(KeyD, true);
    Seconds(1);
    auto to = hero->transform()->position();
    EXPECT_GT(to.x, from.x + 3);
    EXPECT_NEAR(to.z, from.z, 0.1);

    // With the second before, D is down for five seconds. At more than 3 units a second he would
    // get well past the wall if it didn't stop him.
    Seconds(4);
    EXPECT_LT(hero->transform()->position().x, 12.1f); // the wall's face
    Key(KeyD, false);
    // He gets 0.2 s to come to rest and may not drift after that.
    Seconds(0.2f);
    auto stood = hero->transform()->position();
    Seconds(0.3f);
    EXPECT_LT(platform::Distance(stood, hero->transform()->position()), 0.01f);
}

} // namespace
} // namespace Tessar
