/*
 * Runs the loading screen: loads the enemies that will be met, one a frame, then the scene in the
 * background, and lets the scene start once the bar is full. OnStart begins the work as a routine,
 * and only if LoadingMgr names a scene. Both stages share displayProgress, which only rises once
 * OnCreate has set it to 0: enemies push it up to 90 at most, and the scene load takes it on from
 * there to 100.
 */
#include "ui/ui_loading.h"

#include <algorithm>

#include <fmt/format.h>

#include "app/audio_manager.h"
#include "app/data/enemy_config.h"
#include "app/game_context.h"
#include "app/loading_mgr.h"
#include "app/resource_manager.h"
#include "dungeon/room_ctrl.h"
#include "guide/boss_train_vo.h"
#include "net/proto/records_generated.h"
#include "platform/assets/template.h"
#include "platform/scene/scene.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/dungeon_vo.h"
#include "ui/tip_helper.h"

using namespace Tessar;

void UILoading::OnCreate() {
    ShowProgress(0);
    tipText->text = TipHelper::GetNextTip();
}

void UILoading::OnStart() {
    AudioManager::Instance().StopBGM();
    auto sceneName = LoadingMgr::Instance().SceneName();
    if (!sceneName.empty()) StartRoutine(LoadScene(sceneName));
}

void UILoading::ShowProgress(int percent) {
    displayProgress = percent;
    progressBar->fillAmount = static_cast<float>(percent) * 0.01f;
}

bool UILoading::StepTowards(int toProgress) {
    if (displayProgress >= toProgress) return false;
    // A gap of 6 or more closes by 5, a smaller one by 1, so the goal is never overshot: from 90
    // to 100 it goes 95, 96, 97 and so on.
    ShowProgress(displayProgress + (toProgress - displayProgress < 6 ? 1 : 5));
    return true;
}

// Each enemy once, in the order in which they are met.
std::vector<int> UILoading::EnemiesThere() {
    std::vector<int> enemies;
    auto add = [&](int id) {
        // Ids of zero or below are dropped, so a room's bossId can be passed in unchecked.
        if (id > 0 && std::ranges::find(enemies, id) == enemies.end()) enemies.push_back(id);
    };
    auto target = LoadingMgr::Instance().Target;
    auto dungeon = RoomCtrl::Instance().Data;
    if (target == LoadingTarget::Fight && dungeon && dungeon->curLayer)
        for (auto& room : dungeon->curLayer->rooms) {
            if (room->enemyWaves)
                for (auto& wave : *room->enemyWaves)
                    for (auto& enemy : wave.enemyNums) add(enemy.id);
            add(room->bossId);
        }
    if (target == LoadingTarget::BossTrain && GameContext::bossTrainData)
        for (auto& room : GameContext::bossTrainData->rooms) {
            if (room.type != Proto::BossTrainRoomTypePo::Boss) continue;
            add(room.mainBossId);
            for (int id : room.extraBossIds) add(id);
        }
    return enemies;
}

platform::Routine UILoading::LoadScene(std::string sceneName) {
    constexpr int MostForEnemies = 90; // percent
    co_await platform::NextFrame{};
    for (int enemy : EnemiesThere()) {
        ResourceManager::Instance().SyncLoad<platform::Template>(fmt::format("Prefabs/Monster/{}.prefab", enemy));
        ResourceManager::Instance().SyncLoad<EnemyConfig>(fmt::format("Prefabs/Config/Enemy/{}.asset", enemy));
        ShowProgress(std::min(displayProgress + 1, MostForEnemies));
        // SyncLoad holds up the frame, so a frame is let through after each enemy for the bar to
        // move.
        co_await platform::NextFrame{};
    }
    if (platform::scenes::ChangesNext()) co_return; // by now the way leads elsewhere
    ResourceManager::Instance().LoadScene("Assets/Scenes/" + sceneName + ".scene");
    int startProgress = displayProgress;
    auto load = platform::scenes::LoadInBackground(sceneName);
    if (!load) co_return; // told already
    load->allowActivation = false;
    while (load->progress < 0.9f) {
        // The scene gets what the enemies left of the bar: started at 20 and half loaded, the goal
        // is 20 + 0.5 * 80 = 60.
        StepTowards(startProgress + static_cast<int>(load->progress * static_cast<float>(100 - startProgress)));
        co_await platform::NextFrame{};
    }
    while (StepTowards(100)) co_await platform::NextFrame{};
    // Held back until now so that the bar is seen to reach 100 before the scene takes over.
    load->allowActivation = true;
}

RECORD(UILoading)
