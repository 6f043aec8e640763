// What fights ask of the open city.

#include "app/venue.h"

#include <cmath>
#include <limits>

#include "city/city_area_block_manager.h"
#include "city/city_grid.h"
#include "city/city_middle_boss_battle_grid.h"
#include "city/normal_battle_grid.h"
#include "enemies/bosses/boss_common.h"
#include "foundation/engine_extensions.h"

namespace Tessar {

using namespace OpenCity;
using platform::Ref;
using platform::Transform;
using platform::Vector3;

namespace {

Ref<ICityBattleGrid> Area() { return CityAreaBlockManager::Instance().BattleCtrl.CurBattleArea; }

// Keeps no state: the answers are read from the city's managers at the time of the call, so one
// shared object is enough.
struct InCity : Venue {
    void Join(Enemy& enemy) const override { enemy.enemyArea = Area(); }

    int BossId() const override {
        // The cast gives null for no area as well as for one of another kind, and both mean 0.
        auto boss = platform::RefCast<CityMiddleBossBattleGrid>(Area());
        return boss ? boss->BossId : 0;
    }

    int MostArrows(const Enemy&) const override { return std::numeric_limits<int>::max(); }

    void EnemyLeft() const override { CityAreaBlockManager::Instance().BattleCtrl.CheckBattleEnd(); }

    void BossFalls() const override {
        if (auto& chase = CityAreaBlockManager::Instance().CityBossPlay) chase->BossDieStateEnter();
    }

    void BossBeaten(Boss_Common&) const override {
        auto& city = CityAreaBlockManager::Instance();
        // With a chase it is the chase that handles the end; otherwise the battle is left right
        // here.
        if (city.CityBossPlay) city.CityBossPlay->BossDie();
        else city.BattleCtrl.LeaveBattle(); // now, while his helpers still fall
    }

    void Leave() const override {
        auto& city = CityAreaBlockManager::Instance();
        // The battle is left before the city can be won.
        city.BattleCtrl.LeaveBattle();
        if (city.CityBossPlay && city.CityBossPlay->IsWon()) city.WinCity();
    }

    Ref<Transform> Grave(const Boss_Common&) const override { // the body goes with the city
        auto& city = CityAreaBlockManager::Instance();
        return city.CityBossPlay ? city.CityBossPlay->transform() : city.BattleCtrl.BattleRoot()->transform();
    }

    Ref<Transform> Stage(const Boss_Common&) const override {
        auto area = Area();
        return area && area->battleGridObj ? area->battleGridObj->transform() : nullptr;
    }

    std::optional<Points> EnemyPoints() const override {
        auto building = platform::RefCast<Build::Build_Common>(CityAreaBlockManager::Instance().curCityGrid);
        if (!building || !building->gameObject()) return Venue::EnemyPoints();
        return EngineExtensions::Children(building->transform()->Find("Points"));
    }

    // The first test matters when there is no battle: an enemy without an area would otherwise
    // equal the null area and count as closed in.
    bool IsClosed(const Enemy& enemy) const override { return enemy.enemyArea && enemy.enemyArea == Area(); }

    bool IsInFight(Vector3 position) const override {
        auto area = Area();
        // Without an area to measure against, any position counts as inside.
        if (!area || !area->battleGridObj) return true;
        constexpr float OneCell = 7, TwoCells = 14; // half sizes
        float x = OneCell, z = OneCell;
        if (area->battleGridType == BattleGridType::BossBattleGrid) x = z = TwoCells;
        if (auto normal = platform::RefCast<NormalCityBattleGrid>(area)) {
            // Cells are compared with the first: (3, 5) and (4, 5) differ in x alone, so x becomes
            // 14 while z stays 7, a field of 28 by 14. The grid's y is the world's z.
            for (auto& cell : normal->rangeBattleGrids) {
                if (cell->pt.x != normal->rangeBattleGrids[0]->pt.x) x = TwoCells;
                if (cell->pt.y != normal->rangeBattleGrids[0]->pt.y) z = TwoCells;
            }
        }
        // Height doesn't count, and the edge itself is inside.
        auto offset = area->battleGridObj->transform()->position() - position;
        return std::abs(offset.x) <= x && std::abs(offset.z) <= z;
    }
};

} // namespace

const Venue& Venue::City() {
    static const InCity venue;
    return venue;
}

} // namespace Tessar
