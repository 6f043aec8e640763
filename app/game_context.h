#pragma once

#include "app/scene_type.h"

namespace Tessar {

// What all parts of the game share.
struct GameContext {
    static inline int userId = 0; // who is logged in
    static inline SceneType curScene = SceneType::None;
};

} // namespace Tessar
