/*
 * True only in the Copy scene, with a dungeon that has its data and isn't in the city.
 */
#include "app/scene_helper.h"

#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"

namespace Tessar {

bool SceneHelper::IsTraining() {
    auto& dungeon = SceneMain::Instance().Dungeon;
    return GameContext::curScene == SceneType::Copy && dungeon && dungeon->Data && !dungeon->IsInCity();
}

} // namespace Tessar
