/*
 * Announces a boss over the current tutorial stage, or without a stage object when there is none,
 * and wakes him afterwards.
 */
#include "guide/guide_battle.h"

#include "app/audio_manager.h"
#include "app/scene_main.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "guide/guide_city_scene.h"

namespace Tessar {

void WarnOfBoss(int bossId, bool withMusic) {
    auto& stage = SceneMain::Instance().GuideCityScene;
    Boss_Common::Announce(stage ? stage->gameObject() : nullptr, [=] {
        // Looked up only now, since he may be gone by then.
        if (auto boss = EnemyManager::Instance().GetEnemyById(bossId)) boss->EnterSearchState();
        auto& audio = AudioManager::Instance();
        if (withMusic) audio.PlayBGM(audio.BGMConfig->BossRoomId);
    });
}

} // namespace Tessar
