#pragma once
// A whole game with the game's own content. Each error that it logs fails the test, unless the test takes it out of
// `log`.

#include <functional>
#include <gmock/gmock.h>

#include "app/game_context.h"
#include "app/players/stored_data.h"
#include "app/run.h"
#include "platform/core/time.h"
#include "platform/scene/scene.h"
#include "tests/support/log_capture.h"
#include "units/player.h"

namespace Tessar {

struct WholeGame : testing::Test {
    static constexpr int64_t Now = 1'600'000'000'000; // Unix time at its start, milliseconds

    ~WholeGame() override {
        game.reset();
        log.FailForErrors();
    }

    void Start(const std::string& config = {}) {
        game.reset();
        game = std::make_unique<GameRun>(platform::window::Options{}, config);
        platform::time::HoldRealTime(Now);
    }

    void Frame() { game->engine().Frame(1 / 30.0f); }
    void Seconds(float seconds) {
        for (int frames = platform::RoundToInt(seconds * 30); frames > 0; --frames) Frame();
    }
    bool FramesUntil(float seconds, const std::function<bool()>& reached) { // false when they are over before
        for (int frame = 0; frame < seconds * 30 && !reached(); ++frame) Frame();
        return reached();
    }
    // Through the loading screen into that scene.
    void LoadInto(const std::string& scene) {
        for (auto& next : {std::string("loading"), scene}) {
            FramesUntil(20, [&] { return platform::scenes::Current().name() == next; });
            ASSERT_EQ(platform::scenes::Current().name(), next);
        }
    }
    bool StandsFreeIn(SceneType place) { // before long
        return FramesUntil(30, [&] {
            return GameContext::curScene == place && GameContext::hero && GameContext::hero->EnableInput();
        });
    }

    LogCapture log;
    StoredData stored;
    std::unique_ptr<GameRun> game;
};

} // namespace Tessar
