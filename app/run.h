#pragma once

#include "platform/engine.h"

namespace Tessar {

// One whole game, from its first scene to the quit. Tests make as many as they like, one after the other.
class GameRun {
public:
    explicit GameRun(const platform::window::Options& options = {});
    ~GameRun(); // nothing is left behind

    platform::Engine& engine() { return engine_; }

private:
    platform::Engine engine_;
};

} // namespace Tessar
