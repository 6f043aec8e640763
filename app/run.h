#pragma once

#include <string>

#include "platform/engine.h"

namespace Tessar {

// Tells the platform whose stored data it keeps. Programs without a GameRun call it first.
void DescribeGame();

// One whole game, from its first scene to the quit. Tests make as many as they like, one after the other.
class GameRun {
public:
    // `config` changes fields of the configuration: {"startEnemyId": 2001}. Nothing else than trials needs that.
    explicit GameRun(const platform::window::Options& options = {}, const std::string& config = {});
    ~GameRun(); // nothing is left behind

    platform::Engine& engine() { return engine_; }

private:
    platform::Engine engine_;
};

} // namespace Tessar
