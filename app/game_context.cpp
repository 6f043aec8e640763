/*
 * Keeps the settings object, notes which kind of scene is current, and clears the shared state
 * between two games.
 */
#include "app/game_context.h"

#include "net/server_time.h"
#include "services/setting_vo.h"
#include "ui/ui.h"
#include "ui/ui_main.h"

namespace Tessar {

std::shared_ptr<SettingVo> GameContext::setting = std::make_shared<SettingVo>();

void GameContext::SetCurState(SceneType sceneType) {
    if (auto main = UI::Panel<UIMain>()) main->SetPackBtnState(true);
    curScene = sceneType;
}

void GameContext::Reset() {
    game = nullptr;
    userId = 0;
    cameraCtrl = nullptr;
    hero = nullptr;
    playerData = nullptr;
    Cat = nullptr;
    curScene = SceneType::None;
    worldDifficulty = 0;
    training = nullptr;
    bossTrainData = nullptr;
    // A new object rather than null, since setting is read without a check; whoever still shares
    // the old one keeps its values.
    setting = std::make_shared<SettingVo>();
    NavPlane = nullptr;
    NetClient = nullptr;
    ServerTime::loginServerTime = ServerTime::realClientTime = 0;
}

} // namespace Tessar
