#pragma once
// What stands on the cells of a city that has been built.

#include <any>
#include <vector>

#include "city/city_vo.h"
#include "foundation/engine_object.h"

namespace platform {
class Collider;
}

namespace Tessar {

struct CityBuildCo;
class EnterBossMode;

namespace OpenCity {

// It notices the hero at its edges, and knows its neighbours.
class CityGridCommon : public EngineNative::EngineObject {
public:
    OpenCity::Pt pt; // where it begins, in its block
    AreaBlockVo areaBlock;
    std::shared_ptr<const CityBuildCo> config;
    bool IsActive = false;                                       // the hero is here or beside it
    bool copyValid = false;                                      // it can have a dungeon's entrance
    std::vector<platform::Ref<platform::SceneObject>> checkObjs; // the volumes along its edges
    std::vector<platform::Ref<CityGridCommon>> nearGrids;        // itself and those around it, within its block

    virtual void Init(); // once it stands in its place
    void InitNearGrid(); // once the whole city is built
    virtual void GenCopyEntrance(const CopyVo&) {}
    virtual void OnEnter(); // the hero has come
    virtual void OnStay() {}
    virtual void OnExit() {}
    virtual void OnActive() { IsActive = true; }
    virtual void OnInActive() { IsActive = false; }
    void ShowBossTransport(int bossId); // the way to the block's final boss

private:
    void OnEdge(const std::any&, platform::Ref<platform::Collider> other);
    platform::Ref<EnterBossMode> _finalBossPortal; // null until it is shown
};

class Road : public CityGridCommon {};

namespace Build {

using ICityGrid = CityGridCommon;

// A building. Some are the entrance of a dungeon, and one kind has the door of the safe house.
class Build_Common : public CityGridCommon {
public:
    void Init() override;
    void GenCopyEntrance(const CopyVo& copy) override;
    bool isBossCopyEntrance() const; // it takes the hero down itself
    void TransToCopy(const CopyVo& copy);

private:
    platform::Ref<platform::SceneObject> Child(const char* name) const;
    void OpenEntrance(platform::Ref<platform::SceneObject> place, const CopyVo& copy);
    void RideDown(const CopyVo& copy);
};

struct CityGridFactory {
    // Without a body when its template is missing, which the loader tells.
    static platform::Own<ICityGrid> CreateCityGrid(const AreaBlockVo& block, Pt pt,
                                                   std::shared_ptr<const CityBuildCo> config);
};

} // namespace Build

// A block in the scene.
class AreaBlockObject : public EngineNative::EngineObject {
public:
    int index = 0;                                          // in the chain
    std::vector<platform::Ref<Build::ICityGrid>> CityGrids; // its buildings, without the roads
    platform::Ref<platform::SceneObject> exitTrigger;       // before the next block; off once the hero has been there

    void OnExitTrigger(const std::any&, platform::Ref<platform::Collider> other);
};

} // namespace OpenCity
} // namespace Tessar
