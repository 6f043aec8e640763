#include "app/scene_main.h"

#include "app/game_context.h"
#include "app/hall.h"
#include "platform/core/log.h"
#include "units/player.h"

using Tessar::GameContext;

SceneMain::SceneMain() = default;
SceneMain::~SceneMain() = default;

void SceneMain::OnSceneLoaded() {
    Hall = nullptr;
    BossScene = nullptr;
    BossTrainScene = nullptr;
}

void SceneMain::DoUpdate() {
    if (!GameContext::hero) return;
    // All think before anybody moves.
    platform::Guarded("hero", [] { GameContext::hero->DoUpdate(); });
    platform::Guarded("hero's movement", [] { GameContext::hero->DoFixedUpdate(); });
}
