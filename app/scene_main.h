#pragma once

#include <vector>

#include "foundation/singleton.h"

namespace Tessar {
class BossScene;
class BossTrainScene;
class Decorate;
class Dungeon;
class Hall;
}

// What belongs to the scene that is being played, and the order in which the play world moves on.
class SceneMain : public Tessar::Singleton<SceneMain> {
public:
    SceneMain();
    ~SceneMain() override;

    platform::Own<Tessar::Hall> Hall;                     // in the hall only
    platform::Ref<Tessar::Dungeon> Dungeon;               // the run that is being played, or null
    platform::Ref<Tessar::BossScene> BossScene;           // of the loaded arena
    platform::Ref<Tessar::BossTrainScene> BossTrainScene; // likewise
    std::vector<platform::Ref<Tessar::Decorate>> SceneDecorates; // the props that attacks meet

    void OnSceneLoaded(); // forgets what belonged to the scene before
    void DoUpdate();      // each frame; without a hero nothing moves
};
