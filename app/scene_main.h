#pragma once

#include <vector>

#include "foundation/singleton.h"

namespace Tessar {
class BossScene;
class BossTrainScene;
class Decorate;
class Dungeon;
}

// What belongs to the scene that is being played.
class SceneMain : public Tessar::Singleton<SceneMain> {
public:
    platform::Ref<Tessar::Dungeon> Dungeon;               // the run that is being played, or null
    platform::Ref<Tessar::BossScene> BossScene;           // of the loaded arena
    platform::Ref<Tessar::BossTrainScene> BossTrainScene; // likewise
    std::vector<platform::Ref<Tessar::Decorate>> SceneDecorates; // the props that attacks meet
};
