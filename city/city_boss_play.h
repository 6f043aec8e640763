#pragma once

#include "app/holds.h"
#include "city/city_boss_road_block.h"

namespace platform {
class RigidBody;
}

namespace Tessar {
class Boss_Common;
}

namespace Tessar::OpenCity {

// A boss draws the hero along a road that grows before him and goes behind him. Once the boss is dead, the road leads
// back into the city. Its object is the root of all of it.
//
// A warning, the boss's entrance, the hero runs by himself until he is close, then they fight, the boss backing off.
class CityBossPlay : public EngineNative::EngineObject {
public:
    static inline bool HasBroken = false; // roads may break

    // From this cell, towards Up or Right. `loop`: the road never ends. `bossId` below 1: one of the city's.
    void Generate(Direction direction, Pt pt, const AreaBlockVo& areaBlock, bool loop, int bossId);
    void OnUpdate();          // each frame
    void BossDieStateEnter(); // he falls,
    void BossDie();           // and is dead
    void ExitPlay();          // the hero is back: the city is over
    void Dispose();           // all of it goes

    const std::vector<platform::Own<CityBossRoadBlock>>& AllBlocks() const { return allBlocks; }
    platform::Ref<Boss_Common> Boss() const { return _boss; }
    bool IsWon() const; // he has no life left

private:
    static constexpr int BossRoadIndex = 3; // from this piece on the road grows

    // ---- how it begins
    platform::Ref<platform::Transform> AddClosure(platform::Vector3 center, platform::Vector3 place, bool isSeen);
    void BossBorn();
    void WarningAnimEnd();
    void BeginRun();
    void KeepRunning();
    void CloseIn();

    // ---- the road
    void PlayerEnter(platform::Ref<CityBossRoadBlock> block);
    void BossEnter(platform::Ref<CityBossRoadBlock> block);
    void GenerateNextRoad();
    void GenerateBattleBlock();
    void AddBlock(platform::Own<CityBossRoadBlock> made, int index, platform::Vector3 start, bool isBroken);
    bool NextIsBroken(int index);
    platform::Ref<CityBossRoadBlock> GetBlock(int index) const; // or null
    void CloseRoadBehindBoss(float beyond);
    void BreakRoad();
    void CheckDrop();

    // ---- back into the city
    void MergeCopyAndCity();
    void KeepBuildings(int cellsLong);
    void ShowCityWalls(bool show);

    float Along(platform::Vector3 position) const { return glm::dot(position, CityBossRoadBlock::Ahead(_direction)); }
    float RoadHeading() const { return _direction == Direction::Up ? 0.0f : 90.0f; }

    Hold _controls{Holds::controls}, _panels{Holds::panels}; // while the boss comes and is run after
    Direction _direction = Direction::Up;
    AreaBlockVo areaBlock; // where it began; id 0 when not in a city
    Pt _cityBlockPt;
    platform::Vector3 _fistRoadCenterPos{0};
    platform::Vector3 monsterBornPos{0};
    int _bossId = 0;
    bool loop = false;
    std::vector<std::shared_ptr<const CityBuildCo>> RandomBuilds; // may stand beside the road
    std::vector<platform::Own<CityBossRoadBlock>> allBlocks;      // those that are there, the oldest first
    platform::Ref<CityBossRoadBlock> _curBlock;                   // that the hero entered last; or null
    int _brokenRoadCount = 0;                                     // broken pieces still to come in this run of them
    platform::Ref<platform::Transform> _roadClosureTf;            // the wall behind the hero
    platform::Ref<platform::Transform> _bossClosureTf;            // and the one behind the boss
    platform::Ref<platform::SceneObject> _vcam;
    platform::Ref<Boss_Common> _boss;                              // null before he comes and once he is dead
    bool _movingForward = false;                                   // the hero runs by himself
    bool _reachedBattleArea = false;                               // the boss's wall no longer follows him
    bool _complete = false;                                        // he is dead
    bool _brokeCheck = false;                                      // the hero is on a piece that breaks
    std::vector<platform::Ref<platform::RigidBody>> _brokenPieces; // about to fall
    float _dropTime = 0; // seconds until a hero who fell is put back; 0 when he didn't
};

} // namespace Tessar::OpenCity
