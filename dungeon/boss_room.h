#pragma once

#include "app/holds.h"
#include "dungeon/room.h"

namespace Tessar {

class Enemy;
struct CommonAwardVo;

// Where a layer may end instead of an end room: with a boss, who makes an entrance, and a portal once he is beaten.
class BossRoom : public BattleRoom {
public:
    BossRoom() : BattleRoom(Tessar::RoomStyle::Boss) {}

    int BossId = 0;
    int BossTrapId = 0;                                    // BossTrap row, 0 for none
    std::vector<std::pair<int, platform::Vector3>> fallen; // bosses whose loot waits for the last one, and their places

    void Generate() override;
    void BuildFloor(); // in place of the usual tiles, before Generate
    void Enter() override;
    void Exit() override;
    void ShowTransport();                                       // the way out
    void ShowTrainingAwardAction(const CommonAwardVo& awardVo); // the run is over, and this is what it brings

    static std::string ElementPath(); // templates of the present layer
    static std::string FloorPath();

private:
    bool IsShort() const; // the entrance is cut down to its warning
    void SpawnBoss(bool follow);
    void ShowWarning();
    void CheckWarning(); // each frame while the warning is shown
    void WelcomeBoss();  // the floor brings him up
    void BossReady();    // and the fight begins
    void SpawnExtraBosses();
    void HeroUpdate(); // he sees further here
    void Leave();      // through the portal
    void Finish();     // of the last layer

    Hold _controls{Holds::controls}, _panels{Holds::panels}; // during his entrance
    platform::Ref<platform::Transform> _monsterPoint;        // "BossBorn"
    platform::Ref<platform::SceneObject> _animSwitch;        // what announces him
    platform::Ref<platform::SceneObject> _floor;
    platform::Ref<platform::Transform> _boss;
    platform::Ref<platform::Transform> _follow;        // the part of the floor on which he stands
    platform::Ref<platform::SceneObject> _outCollider; // keeps the hero in during the fight; or null
    platform::Ref<platform::SceneObject> _bossTrap;    // or null
    platform::Ref<platform::SceneObject> _portal;      // null until he is beaten
    bool _announcing = false;                          // his entrance is under way
};

} // namespace Tessar
