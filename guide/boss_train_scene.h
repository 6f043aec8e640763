#pragma once

#include "guide/boss_train_room.h"

namespace Tessar {

// The rooms of a run of boss training, one behind the other.
class BossTrainScene : public EngineNative::EngineObject {
public:
    std::vector<platform::Own<BossTrainRoom>> roomList; // in the order of the run
    platform::Ref<BossTrainRoom> curRoom;               // where the hero is

    void Init();                                          // builds them
    platform::Ref<BossTrainRoom> RoomAt(int index) const; // null when there is none
    // The row by which the present room is as hard as it is; null for the first one.
    std::shared_ptr<const BossTrainLevelDifficultyCo> Level() const { return curRoom ? curRoom->Data.config : nullptr; }
    void OpenCrateAward(const CommonAwardVo& award); // of the crate that the hero came to last
};

} // namespace Tessar
