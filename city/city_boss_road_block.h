#pragma once
// The pieces of the road on which a boss chases the hero. They lie one behind the other, towards +z (Up) or +x (Right).

#include <any>
#include <vector>

#include "city/city_grid.h"
#include "platform/core/delegate.h"

namespace platform {
struct BoxCollider;
}

namespace Tessar::OpenCity {

class CityBossRoadBlock : public EngineNative::EngineObject {
public:
    using EnterAction = platform::Delegate<void(platform::Ref<CityBossRoadBlock>)>;

    int index = 0;                      // 0 is where the chase began
    platform::Vector3 startPosition{0}; // where it begins: the end of the one before
    platform::Vector3 endPosition{0};   // known once it is built
    Pt size;                            // cells, with what stands beside the road
    Tessar::Direction direction = Tessar::Direction::Up;
    bool roadBroken = false;                                      // it falls apart below the hero
    std::vector<std::shared_ptr<const CityBuildCo>> RandomBuilds; // what may stand beside it
    platform::Ref<platform::SceneObject> centerGround;
    std::vector<platform::Ref<platform::SceneObject>> sceneObjects; // beside the road: the side of -x or -z first
    EnterAction PlayerTriggerEnterAction, BossTriggerEnterAction;   // each once

    static platform::Vector3 Ahead(Tessar::Direction direction); // of length 1

    virtual void Generate(); // at its place
    virtual void GenerateNearBuild() { AddBuildings(1); }
    void Dispose();
    void ShowBrokenUnderFloor(bool show);

protected:
    platform::Vector3 At(float ahead, float aside) const; // from its beginning; to the side of +x or +z
    float Inwards(bool secondSide) const;                 // degrees: the heading from a side to the road
    void AddBuildings(int cells, float distance = CityVo::CellSize);
    void AddSideWalls(float length, float distance);
    platform::Ref<platform::SceneObject> CreateAreaTrigger(platform::Ref<platform::Transform> parent, float sizeX,
                                                           float sizeZ, bool checkEnemy, bool checkPlayer);
    static void CreateFloorCollider(platform::Ref<platform::Transform> parent, float size);

private:
    void CreateClosure(platform::Vector3 place, float heading, float size);
    void CreateDecorateBuild(platform::Vector3 place, float heading);
    void OnTrigger(const std::any& param, platform::Ref<platform::Collider> other);
    bool _playerEntered = false, _bossEntered = false;
};

// The city as it was around the hero.
class CityBossFirstBlock : public CityBossRoadBlock {
public:
    Pt pt; // where the chase began
    AreaBlockVo areaBlock;

    void Generate() override;
    void GenerateNearBuild() override {}
};

// Here the boss no longer backs off.
class CityBossBattleBlock : public CityBossRoadBlock {
public:
    void Generate() override;
    void GenerateNearBuild() override { AddBuildings(2, 1.5f * CityVo::CellSize); }
};

// A piece of road that breaks away below the hero, from its near edge to the far one.
class BrokenRoad : public platform::Component {
public:
    void OnStart() override;
    void OnFrame() override;
    FIELDS_OF(BrokenRoad, platform::Component)

private:
    static constexpr float delay_time = 0.2f, broke_time = 8.3f; // seconds
    void InitTrigger(const std::any&, platform::Ref<platform::Collider> other);
    void DropTrigger(const std::any&, platform::Ref<platform::Collider> other);
    void SetTriggerBroken();

    platform::Ref<platform::SceneObject> trigger_init;
    platform::Ref<platform::BoxCollider> trigger_broke; // where he falls
    bool _start = false, _check = false;                // he has come; the road has begun to break
    float _timer = 0;
};

} // namespace Tessar::OpenCity
