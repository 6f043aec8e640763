#pragma once

#include <any>
#include <vector>

#include "foundation/engine_object.h"
#include "platform/core/fields.h"

namespace platform {
class Collider;
}

namespace Tessar {

class Boss_Common;
class Enemy;

// A boss's arena: he is announced and comes, and when he is dead the way out opens.
class BossScene : public EngineNative::EngineObject {
public:
    // The scene files, and their root objects, are called so.
    enum class SceneName { BOSS_Scenes_1, BOSS_Scenes_2, BOSS_Scenes_3, BOSS_Scenes_4, Enemy_Test_Scenes };
    friend ENUM_NAMES(SceneName, BOSS_Scenes_1, BOSS_Scenes_2, BOSS_Scenes_3, BOSS_Scenes_4,
                      Enemy_Test_Scenes) static SceneName BossIdToSceneName(int bossId);

    int BossId = 0;
    bool EndsCity = false;                                  // his death wins the city from which the hero came
    platform::Vector3 BirthPosition{0};                     // where the hero arrives,
    platform::Vector3 BossPosition{0};                      // and the boss
    platform::Ref<platform::Transform> DropPoint;           // where the boss's drops fall; or null
    std::vector<platform::Ref<platform::Transform>> Points; // his route, and else places for drops
    platform::Ref<platform::SceneObject> PortalPoint;       // the way out
    platform::Ref<platform::SceneObject> BossObstruct;      // keeps the hero in until the end; or null

    SceneName sceneName() const { return BossIdToSceneName(BossId); }
    void Init();         // reads what stands in the scene
    void Start();        // the hero is there
    void CompleteBoss(); // the boss is dead
    void Leave();        // the hero goes, by whatever way

private:
    void SpawnBoss();
    void OnBossSpawned(platform::Ref<Enemy> boss);
    void WaitForHero(); // who walks in by himself
    void BossEnterTrigger(const std::any& param, platform::Ref<platform::Collider> who);
    void AnnounceBoss(); // then he fights
    void BeginFight();

    platform::Ref<Boss_Common> _boss;
    platform::Ref<platform::SceneObject> _bossEnterTrigger; // or null
};

} // namespace Tessar
