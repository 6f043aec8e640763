#pragma once

#include <vector>

#include "foundation/singleton.h"
#include "platform/core/delegate.h"
#include "platform/core/math.h"

namespace Tessar {
class BossScene;
class BossTrainScene;
class Decorate;
class Dungeon;
class GuideCityScene;
class Hall;
class Room;
namespace OpenCity::SafeHouse {
class SafeHouse;
}
} // namespace Tessar

// What belongs to the scene being played, and the order in which the play world moves on. Some of it has no caller yet.
class SceneMain : public Tessar::Singleton<SceneMain> {
public:
    SceneMain();
    ~SceneMain() override;

    platform::Own<Tessar::Dungeon> Dungeon; // the run that is being played; null outside of one
    platform::Own<Tessar::OpenCity::SafeHouse::SafeHouse> SafeHouse; // while the hero is in it
    platform::Own<Tessar::GuideCityScene> GuideCityScene;            // in the tutorial
    platform::Own<Tessar::Hall> Hall;                                // in the hall scene only
    platform::Own<Tessar::BossScene> BossScene;                      // in an arena only
    platform::Own<Tessar::BossTrainScene> BossTrainScene;            // in boss training only
    std::vector<platform::Ref<Tessar::Decorate>> SceneDecorates;     // the props that attacks meet

    void OnSceneLoaded(); // forgets what belonged to the scene before; a dungeon and the tutorial go on
    void DoUpdate();      // each frame; without a hero nothing moves

    // ---- tutorial

    // Builds the stage that GuideManager names, behind the mask, then runs the action. The enemies and cutscenes that
    // will be needed are made in advance.
    void CreateGuideScene(platform::Action createGuideSceneAction, bool needMaskDirec, bool needCacheActor,
                          const std::vector<int>& enemyTempIds, const std::vector<int>& tempTimeLineIndexs);
    void SetGuideCityScene(platform::Own<Tessar::GuideCityScene> scene);
    void ClearGuideScene();

    // ---- dungeon

    void CreateDungeon(); // for the run that RoomCtrl holds
    void ClearDungeon();
    bool HasEnteredDungeon() const;                                            // a layer has been entered
    void EnterNextLayer();                                                     // with the hero
    void EnterCurLayer(int roomIndex, const platform::Vector3* pos = nullptr); // into a room of it; null: the middle
    void CheckBox(platform::Ref<Tessar::Room> room);                           // the hero has walked into it
};
