// Plays the game's start as a person would: from the first scene into the hall, and a few steps there.

#include <gmock/gmock.h>

#include "app/game_context.h"
#include "app/run.h"
#include "platform/prefs/paths.h"
#include "platform/scene/scene.h"
#include "platform/window/window.h"
#include "tests/support/log_capture.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {
namespace {

using platform::window::Event;

constexpr int KeyD = 7; // its place on the keyboard

struct Start : testing::Test {
    Start() { platform::paths::SetPersistentData(std::filesystem::temp_directory_path() / "game-start-test"); }
    ~Start() override { platform::paths::SetPersistentData({}); }

    void Frames(GameRun& game, int count) {
        while (count-- > 0) game.engine().Frame(1 / 30.0f);
    }
    void IntoTheHall(GameRun& game) {
        for (int frames = 0; frames < 300; ++frames) {
            game.engine().Frame(1 / 30.0f);
            if (GameContext::hero && GameContext::hero->EnableInput() && !UI::IsOpened(UI::UIMASK)) return;
        }
        FAIL() << "nobody stands in the hall; the scene is " << platform::scenes::Current().name();
    }
};

TEST_F(Start, LeadsIntoTheHallWhereTheHeroWalksAndStopsAtWalls) {
    GameRun game;
    IntoTheHall(game);
    EXPECT_EQ(platform::scenes::Current().name(), "home");
    EXPECT_TRUE(UI::IsOpened(UI::MAIN));

    auto from = GameContext::hero->transform()->position();
    platform::window::Post({.kind = Event::Kind::KeyDown, .key = KeyD});
    Frames(game, 30);
    auto to = GameContext::hero->transform()->position();
    EXPECT_GT(to.x, from.x + 3);
    EXPECT_NEAR(to.z, from.z, 0.1);

    Frames(game, 120);
    EXPECT_LT(GameContext::hero->transform()->position().x, 12.1f); // the wall's face
    platform::window::Post({.kind = Event::Kind::KeyUp, .key = KeyD});
    Frames(game, 5);
    auto stood = GameContext::hero->transform()->position();
    Frames(game, 10);
    EXPECT_LT(platform::Distance(stood, GameContext::hero->transform()->position()), 0.01f);
}

TEST_F(Start, AQuitLeavesNothingForTheNextGame) {
    for (int round = 0; round < 2; ++round) {
        GameRun game;
        EXPECT_FALSE(GameContext::hero);
        EXPECT_FALSE(UI::sceneObject);
        IntoTheHall(game);
    }
    EXPECT_FALSE(GameContext::game);
    EXPECT_FALSE(GameContext::hero);
}

} // namespace
} // namespace Tessar
