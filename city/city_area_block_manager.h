#pragma once

#include <memory>
#include <vector>

#include "city/city_vo.h"
#include "foundation/engine_object.h"
#include "foundation/singleton.h"

namespace Tessar::OpenCity {

enum class BattleGridType { NormalBattleGrid, SpBattleGrid, SpBattleGridEx, BossBattleGrid };

// A place of the city that is fought for.
struct ICityBattleGrid : platform::Tracked {
    BattleGridType battleGridType = {};
    platform::Ref<platform::SceneObject> battleGridObj; // stands in its middle
};

struct NormalCityBattleGrid : ICityBattleGrid {
    OpenCity::Pt pt;
    std::vector<platform::Ref<NormalCityBattleGrid>> rangeBattleGrids; // the cells that are fought for together
};

struct CityMiddleBossBattleGrid : ICityBattleGrid {
    int BossId = 0;
};

struct CityAreaBattleCtrl {
    platform::Ref<ICityBattleGrid> CurBattleArea; // where the hero fights; or null
};

namespace Build {
struct ICityGrid : EngineNative::EngineObject {}; // what stands on a cell
struct Build_Common : ICityGrid {};               // a building
} // namespace Build

// The open city's blocks.
class CityAreaBlockManager : public Singleton<CityAreaBlockManager> {
public:
    std::shared_ptr<CityVo> Data;                // of the city; null until there has been one
    CityAreaBattleCtrl BattleCtrl;
    platform::Ref<Build::ICityGrid> curCityGrid; // where the hero is; or null

    static std::shared_ptr<CityVo> CurrentCity(); // the one that is being played; null while there is none

    void Init(const OpenCityConfig& cfg, int cityId); // a new city, still without blocks
    void InitialAreaBlockData() {}                    // its blocks aren't generated yet
    void GenInitialAreaBlockEntity();                 // brings it into the scene
    void ClearAllEntity();                            // and out of it
    void SetCityEnvLight();                           // its own light and fog
    void ExitFinalBoss();                             // the city is won
    void DoUpdate() {}
};

} // namespace Tessar::OpenCity
