#pragma once

#include <vector>

#include "foundation/engine_object.h"
#include "platform/core/fields.h"

namespace Tessar {

// A boss's arena.
class BossScene : public EngineNative::EngineObject {
public:
    // The scene files, and their root objects, are called so.
    enum class SceneName { BOSS_Scenes_1, BOSS_Scenes_2, BOSS_Scenes_3, BOSS_Scenes_4, Enemy_Test_Scenes };
    friend ENUM_NAMES(SceneName, BOSS_Scenes_1, BOSS_Scenes_2, BOSS_Scenes_3, BOSS_Scenes_4, Enemy_Test_Scenes)
    static SceneName BossIdToSceneName(int bossId);

    int BossId = 0;
    platform::Vector3 BirthPosition{0};                     // where the hero arrives
    platform::Ref<platform::Transform> DropPoint;           // where the boss's drops fall; or null
    std::vector<platform::Ref<platform::Transform>> Points; // where enemies appear

    void Init();
    void Start() {}    // the boss comes; none does yet
    void DoUpdate() {}
};

} // namespace Tessar
