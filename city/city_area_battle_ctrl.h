#pragma once

#include <map>
#include <vector>

#include "city/battle_grid.h"

namespace Tessar::OpenCity {

class NormalCityBattleGrid;
struct NormalBattleCfg;

enum class WallDirection { Horizontal, Vertical };

// A wall along one side of a cell.
struct ColliderConfig {
    platform::Vector3 center;
    WallDirection Direction = {};
    bool isSeen = true; // a street leads through it
    bool operator==(const ColliderConfig& other) const {
        return center == other.center && Direction == other.Direction;
    }
};

// The fights of the city: where they wait, the one that is on, and the walls that close it in.
class CityAreaBattleCtrl {
public:
    platform::Ref<ICityBattleGrid> CurBattleArea; // where the hero fights; or null

    platform::Ref<platform::SceneObject> BattleRoot(); // holds all that belongs to fights; made when it is asked for
    platform::Ref<platform::Transform> Holder(const std::string& name); // a child of the root, likewise

    void LoadBattleCfg(const AreaBlockVo& areaBlock); // prepares the fights of a block that has been built
    void ClearBattle();                               // with everything in the scene; the present fight isn't won
    void OnUpdate();                                  // each frame

    void EnterBattle(const AreaBlockVo& areaBlock, Pt pt); // the hero is there. Maybe nothing happens
    bool HeroArrives() const;                              // he has hardly looked around: nobody ambushes him yet
    void CheckBattleEnd();                                 // all who were to come have come, and are gone
    void ExitBattle();                                     // the present fight is won
    void LeaveBattle();                                    // the hero goes: a boss who is falling counts as beaten
    void SetBattleGridActiveState(const AreaBlockVo& areaBlock, Pt pt, bool active);
    void OverViewMiddleBoss(); // shows the bosses, one after the other

    // ---- what fights borrow

    void CreateNormalBoxCollider(const ColliderConfig& config);
    void HideBattleCollider();
    void CreateBossCollier(const AreaBlockVo& areaBlock, Pt pt);
    void HideBossCollider();
    // A field with the points where enemies appear. It is free again once it is switched off. Null when it is missing.
    platform::Ref<platform::Transform> CreateBattleTrans(int id, platform::Vector3 pos, platform::Vector3 angel);
    std::shared_ptr<const NormalBattleCfg> GetNormalBattleCfg(int id);

private:
    using Objects = std::vector<platform::Ref<platform::SceneObject>>;

    ICityBattleGrid* Find(const AreaBlockVo& areaBlock, Pt pt);
    platform::Ref<NormalCityBattleGrid> AddRoad(const AreaBlockVo& areaBlock, Pt pt);
    void LinkRoads(const AreaBlockVo& areaBlock);    // a new block gets its ambushes
    void RestoreRoads(const AreaBlockVo& areaBlock); // a known one those that weren't won
    void PrepareRoads(const AreaBlockVo& areaBlock, NormalCityBattleGrid& leader);

    float _heroWasFree = 0; // seconds, since he came to this city, in which he could move
    platform::Ref<platform::SceneObject> _battleRoot;
    std::vector<platform::Own<ICityBattleGrid>> _grids;                      // all
    OrderedMap<AreaBlockVo, OrderedMap<Pt, ICityBattleGrid*>> battleGridMap; // those that can start a fight
    Objects cityColliders, bossColliders;  // walls, switched off while nobody needs them
    std::map<int, Objects> battleTransMap; // fields, by their number; likewise
    std::map<int, std::shared_ptr<const NormalBattleCfg>> normalBattleCfgMap;
};

} // namespace Tessar::OpenCity
