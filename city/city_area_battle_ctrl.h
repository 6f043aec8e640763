#pragma once

#include <vector>

#include "city/city_vo.h"
#include "platform/scene/object.h"

namespace Tessar::OpenCity {

enum class BattleGridType { NormalBattleGrid, SpBattleGrid, SpBattleGridEx, BossBattleGrid };

// A place of the city that is fought for.
struct ICityBattleGrid : platform::Tracked {
    BattleGridType battleGridType = {};
    platform::Ref<platform::SceneObject> battleGridObj; // stands in its middle
    bool hasCreateAllEnemy = false; // all enemies of the fight have come
};

struct NormalCityBattleGrid : ICityBattleGrid {
    OpenCity::Pt pt;
    std::vector<platform::Ref<NormalCityBattleGrid>> rangeBattleGrids; // the cells that are fought for together
};

struct CityMiddleBossBattleGrid : ICityBattleGrid {
    int BossId = 0;
};

// The fights of the city. There are none yet.
class CityAreaBattleCtrl {
public:
    platform::Ref<ICityBattleGrid> CurBattleArea; // where the hero fights; or null

    platform::Ref<platform::SceneObject> BattleRoot(); // holds all that belongs to fights; made when it is asked for

    void LoadBattleCfg(const AreaBlockVo& /*areaBlock*/) {} // prepares the fights of a block that has been built
    void ClearBattle();                                     // with everything in the scene; the present fight isn't won
    void ExitBattle() { CurBattleArea = nullptr; }          // the present fight is won
    void OnUpdate() {}                                      // each frame

private:
    platform::Ref<platform::SceneObject> _battleRoot;
};

} // namespace Tessar::OpenCity
