#include "guide/guide_battle.h"

#include "app/audio_manager.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/timer.h"
#include "guide/guide_city_scene.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {

void WarnOfBoss(int bossId, bool withMusic) {
    UI::Open(UI::BOSS_WARNING);
    if (GameContext::hero) GameContext::hero->SetEnableInput(false);
    auto& stage = SceneMain::Instance().GuideCityScene;
    auto place = stage ? stage->gameObject() : nullptr;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, 3, nullptr, false);
    timer->EndHandler = [bossId, withMusic, place] {
        UI::Close(UI::BOSS_WARNING);
        if (!place) return; // the story has gone on without him
        if (GameContext::hero) GameContext::hero->SetEnableInput(true);
        if (auto boss = EnemyManager::Instance().GetEnemyById(bossId)) boss->EnterSearchState();
        auto& audio = AudioManager::Instance();
        if (withMusic) audio.PlayBGM(audio.BGMConfig->BossRoomId);
    };
}

} // namespace Tessar
