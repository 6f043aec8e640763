#pragma once

#include <vector>

#include "city/battle_grid.h"
#include "enemies/enemy_types.h"
#include "platform/scene/routine.h"

namespace Tessar {

class Enemy;
struct CityEnemyCo;

namespace OpenCity {

struct CityAreaBattleConfig;

struct NormalBattleCfg {
    int id = 0;
    std::shared_ptr<const CityAreaBattleConfig> battleCfg;    // null when it is missing
    std::vector<std::shared_ptr<const CityEnemyCo>> enemyCos; // who can come: rows for an area of this size
};

// A cell of street with its part of an ambush. One, two or four neighbours are fought for together, led by one of them.
class NormalCityBattleGrid : public ICityBattleGrid {
public:
    using Cells = std::vector<platform::Ref<NormalCityBattleGrid>>;

    NormalCityBattleGrid(const AreaBlockVo& area, Pt pt, CityAreaBattleCtrl& owner);

    int decorateIndex = 0; // of what stands here, and of its battle; 0: a plain piece of street
    platform::Ref<NormalCityBattleGrid> leaderGrid; // null until it belongs to an ambush
    Cells rangeBattleGrids;                         // of the leader: all cells, itself first

    // ---- before the fight

    void ChooseDecorate();
    // It gathers free neighbours, up to so many cells.
    void ConfigLinkGrid(const OrderedMap<Pt, platform::Ref<NormalCityBattleGrid>>& roads, int most);
    void InitNormalBattleGrid(); // the leader's place in the scene, with its trigger
    void CreateDecorate();       // each cell's props and battle

    // ---- the fight, led by the leader

    bool needBattle() override;
    bool hasCreateAllEnemy() const override;
    std::optional<std::pair<platform::Vector3, platform::Vector3>> Bounds() const override;
    void EnterBattleGrid() override;
    void StayBattleGrid() override;
    void ExiteBattleGrid() override;
    void RecoverBattleGrid() override;

    void CreateEnemyWeave(int index);
    // Now and then a vehicle, at one of its points. Nothing creates these vehicles yet.
    void CreateTank(platform::Ref<platform::Transform> battleField);

private:
    void Join(platform::Ref<NormalCityBattleGrid> cell);
    void CreateBattleAreaCollider();
    void StartBattle();
    void CheckStayBattle();
    static platform::Routine CreateEnemy(platform::Ref<NormalCityBattleGrid> grid, int id,
                                         platform::Ref<platform::Transform> point, EnemyBorthType entrance,
                                         float delayTime, int fixMoveType);
    bool IsArrival() const; // the hero arrives here: nothing blocks the street
    platform::Vector3 Center() const;
    float Heading() const; // degrees, of the piece of street

    std::shared_ptr<const OpenCity::NormalBattleCfg> NormalBattleCfg;
    platform::Ref<platform::Transform> battleAreaTrans; // its children are the points where enemies appear
    bool beginToCreateEnemy = false;                    // the fight is on
    float createEnemyTimer = 0;                         // seconds that it has lasted
    std::vector<int> hasCreateBattleIndex;              // waves that have come
    int totalEnemyNum = 0, curEnemyNum = 0;             // enemies that these bring, and those that are here
    bool isRecovering = false;
    float recoverTimer = 0; // seconds since the fight was won
};

} // namespace OpenCity
} // namespace Tessar
