#pragma once

#include <vector>

#include "foundation/engine_object.h"

namespace Tessar {

class BossTrainRoom : public EngineNative::EngineObject {
public:
    std::vector<platform::Ref<platform::Transform>> MonsterPoints; // where enemies appear

    void Init();
    platform::Vector3 GetHeroBornPosition() const;
    void CompleteBoss() {}    // its last boss is dead; a run can't be played yet
    void OpenDoorTrigger() {} // the hero may go on
};

// The rooms of a run of boss training.
class BossTrainScene : public EngineNative::EngineObject {
public:
    std::vector<platform::Own<BossTrainRoom>> roomList; // so far the first one only
    platform::Ref<BossTrainRoom> curRoom;               // where the hero is

    void Init();
};

// The way into boss training.
struct BossTrainHelper {
    static void OpenEntry();
};

} // namespace Tessar
