#pragma once

#include <vector>

#include "foundation/engine_object.h"
#include "guide/boss_train_vo.h"

namespace platform {
class Animator;
}

namespace Tessar {

class BossTrainScene;
class DoorTrigger;
class PlayerTrigger;
struct CommonAwardVo;

// A room of boss training. The doors behind the hero shut, and the one before him opens when the bosses are dead.
class BossTrainRoom : public EngineNative::EngineObject {
public:
    BossTrainRoom(BossTrainScene& owner, BossTrainRoomVo data);

    const BossTrainRoomVo Data;
    const platform::Ref<BossTrainScene> Owner;

    // What the room has of these; else null or empty.
    platform::Ref<PlayerTrigger> _enterTrigger;
    platform::Ref<DoorTrigger> _doorTrigger;                       // the way out
    std::vector<platform::Ref<platform::Transform>> BossPoints;    // where the bosses stand
    std::vector<platform::Ref<platform::Transform>> MonsterPoints; // for attacks that spread over the room
    platform::Ref<platform::Transform> _heroPoint;                 // where he appears who begins here
    platform::Ref<platform::SceneObject> _crate;
    platform::Ref<platform::Animator> _crateAnim;

    void Init();      // once its scene knows where the hero is
    void EnterRoom(); // the hero has walked in
    platform::Vector3 GetHeroBornPosition() const;

    void CompleteBoss(); // the last of its bosses is dead
    void OpenDoorTrigger();
    void CloseDoorTrigger();

    void OpenCrateAward(const CommonAwardVo& award); // shows what the server has given

private:
    void PlacePortal(bool begins, bool ends); // of the whole run
    void PlaceTraps();
    void HealHero() const;
    void CreateBosses();
};

} // namespace Tessar
