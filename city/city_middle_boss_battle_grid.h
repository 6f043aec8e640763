#pragma once

#include "city/battle_grid.h"

namespace Tessar {

class Enemy;

namespace OpenCity {

// A boss stands on his ground and waits until the hero comes near.
class CityMiddleBossBattleGrid : public ICityBattleGrid {
public:
    CityMiddleBossBattleGrid(const AreaBlockVo& area, Pt pt, CityAreaBattleCtrl& owner, int bossId);

    int BossId;

    void InitBossBattleGrid(); // once the controller knows it
    bool needBattle() override;
    bool hasCreateAllEnemy() const override { return true; }
    std::optional<std::pair<platform::Vector3, platform::Vector3>> Bounds() const override;
    void EnterBattleGrid() override;
    void ExiteBattleGrid() override;
    void ActiveBattleGrid() override;
    void InactiveBattleGrid() override;

private:
    void CreateNormalBoss();
    void BeginFight();

    platform::Ref<Enemy> m_Boss; // null when he couldn't come
};

} // namespace OpenCity
} // namespace Tessar
