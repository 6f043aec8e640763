#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "city/city_area_battle_ctrl.h"
#include "city/city_boss_play.h"
#include "city/city_grid.h"
#include "foundation/singleton.h"

namespace Tessar::OpenCity {

namespace Build {
struct BuildOcclusion;
}

// The open city: its record, its blocks in the scene, and where in it the hero is.
class CityAreaBlockManager : public Singleton<CityAreaBlockManager> {
public:
    using CityGrids = OrderedMap<Pt, platform::Own<Build::ICityGrid>>;

    std::shared_ptr<CityVo> Data; // of the city; null until there has been one
    CityAreaBattleCtrl BattleCtrl;
    OrderedMap<AreaBlockVo, CityGrids> AreaBlockEntityMap; // what stands on the cells, by block: roads, then buildings
    platform::Ref<Build::ICityGrid> curCityGrid;           // where the hero is; or null
    platform::Ref<Build::ICityGrid> lastCityGrid;          // and where he was before; or null
    Pt preCityGrid;                                        // the cell that he left last
    std::vector<platform::Ref<Build::ICityGrid>> activeCityGrids; // the present cell and those around it
    platform::Own<OpenCity::CityBossPlay> CityBossPlay;           // a boss is chasing the hero; or null

    static std::shared_ptr<CityVo> CurrentCity(); // the one that is being played; null while there is none

    void Init(const OpenCityConfig& cfg, int cityId); // another city, still without blocks
    void InitialAreaBlockData();                      // invents its blocks. There are none when it has no configuration

    // ---- in the scene

    void GenInitialAreaBlockEntity(); // all of it, around the hero
    void ClearAllEntity();
    void ReactiveBlockEntities();                                                 // shows all blocks again
    void SetCityEnvLight();                                                       // its own light and fog
    platform::Ref<AreaBlockObject> GetAreaBlockEntity(int index) const;           // null when it isn't built
    platform::Ref<Build::ICityGrid> GetCityGrid(const AreaBlockVo& block, Pt pt); // null when nothing stands there

    platform::Vector3 BlockCenter(const AreaBlockVo& block) const;
    platform::Vector3 CellPlace(Pt pt) const; // its middle, seen from that of its block
    platform::Vector3 CellCenter(const AreaBlockVo& block, Pt pt) const { return BlockCenter(block) + CellPlace(pt); }

    // ---- the hero walks

    bool EnterCityGrid(const AreaBlockVo& block, Pt pt);   // false when he is there already, or there is no such cell
    Pt GetCurGridPtHeroPosition(const AreaBlockVo& block); // the cell that he stands on; the middle one when on none
    void LeaveBlock(int index);                            // he is on his way into the next one
    void DoUpdate();
    void CheckBuildOcclusion(); // what hides him turns see-through, in dungeons too

    // ---- bosses

    int SelectRandomCityBoss();                            // each once before any comes again; 0 when there are none
    void CheckCityBoss(const AreaBlockVo& block, Pt pt);   // on a free road one may begin to chase him
    static bool CheckMiddleBoss(const AreaBlockVo& block); // one of its bosses lives
    bool CheckBossTimeValid() const;                       // the last chase was long enough ago
    void StartCityBoss(Direction direction, Pt pt, const AreaBlockVo& block);
    void ExitCityBoss();  // the chase is over, and the city with it
    void WinCity();       // tells the server, too
    void ExitFinalBoss(); // the city is won

private:
    // The steps in which a block comes into the scene.
    void GenAreaBlockEntity(int index, const AreaBlockVo& block);
    void CreateAreaTrigger(AreaBlockObject& entity, const AreaBlockVo& block);
    void CreateAreaCollider(AreaBlockObject& entity, const AreaBlockVo& block);
    void CreateAreaRoad(AreaBlockObject& entity, const AreaBlockVo& block);
    void CreateAreaBlockBuilding(AreaBlockObject& entity, const AreaBlockVo& block);
    void GenNextAreaBlockEntity(); // an endless city grows
    void PlaceCityGrid(AreaBlockObject& entity, platform::Own<Build::ICityGrid> grid, platform::Vector3 place,
                       std::optional<float> heading);
    bool IsLastBlock(int index) const;
    const AreaBlockVo& HeroBlock() const; // where he stands; the first one when in none
    void EndCity();

    std::vector<platform::Own<AreaBlockObject>> _areaBlockEntities; // like the city's blocks; null where not built
    std::vector<platform::Ref<Build::BuildOcclusion>> validBuildOcclusions; // those that hide him
    std::vector<int> m_CityMiddleBossList;                                  // not drawn yet
    int _cacheCount = 0; // blocks that an endless city keeps behind the hero
    float _bossTime = 0; // game time before which no boss chases him
};

} // namespace Tessar::OpenCity
