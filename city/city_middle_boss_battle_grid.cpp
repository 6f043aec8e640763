/*
 * Runs the fight with a boss who waits on his cell. InitBossBattleGrid lays a ring of triggers
 * around him and creates him. EnterBattleGrid closes the arena and announces him, and BeginFight
 * wakes him when the announcement calls back. ExiteBattleGrid opens the arena again, marks the
 * cell as won and reports it. The isInBattle flag spans the time between entering and leaving, and
 * Bounds answers only then.
 */
#include "city/city_middle_boss_battle_grid.h"

#include <fmt/core.h>

#include "app/arrival.h"
#include "app/game_context.h"
#include "city/city_area_battle_ctrl.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"
#include "services/analytics_sdk.h"
#include "units/carrier.h"
#include "units/player.h"

namespace Tessar::OpenCity {

using platform::Vector3;

CityMiddleBossBattleGrid::CityMiddleBossBattleGrid(const AreaBlockVo& area, Pt pt, CityAreaBattleCtrl& owner,
                                                   int bossId)
    : ICityBattleGrid(area, pt, owner, BattleGridType::BossBattleGrid), BossId(bossId) {}

void CityMiddleBossBattleGrid::InitBossBattleGrid() {
    auto ground = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, pt);
    // Without ground neither ring nor boss is made, and needBattle stays false.
    if (!ground) return;
    MakeObject(fmt::format(" BossGrid_({0},{1})", pt.x, pt.y), ground->transform()->position());

    constexpr float Distance = 12, Height = 5, Thickness = 2; // of the ring around him
    // Each strip covers 11 to 13 from the middle and is 26 long, from -13 to 13, so the four
    // overlap at the corners and leave no gap to slip through.
    constexpr float Length = 2 * Distance + Thickness;
    enterCheckTrigger = platform::SceneObject::Create("Triggers", battleGridObj->transform());
    enterCheckTrigger->SetLayer(GameLayer::BattleCheck);
    for (float side : {-Distance, Distance}) {
        for (bool isAlongZ : {true, false}) {
            auto strip = enterCheckTrigger->AddComponent<platform::BoxCollider>();
            strip->SetTrigger(true);
            strip->SetCenter(isAlongZ ? Vector3(side, Height / 2, 0) : Vector3(0, Height / 2, side));
            strip->SetSize(isAlongZ ? Vector3(Thickness, Height, Length) : Vector3(Length, Height, Thickness));
        }
    }
    WatchTrigger();
    CreateNormalBoss();
}

void CityMiddleBossBattleGrid::CreateNormalBoss() {
    // Not checked for null here, as InitBossBattleGrid has already found this grid.
    auto ground = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, pt)->transform();
    EnemyManager::Instance().CreateEnemyById(
        BossId, ground->position(),
        [&](platform::Ref<Enemy> boss) {
            boss->transform()->SetEulerAngles(ground->eulerAngles());
            boss->enemyArea = this;
            m_Boss = boss;
        },
        EnemyBorthType::Direct);
}

bool CityMiddleBossBattleGrid::needBattle() { return m_Boss && m_Boss->IsAlive(); }

std::optional<std::pair<Vector3, Vector3>> CityMiddleBossBattleGrid::Bounds() const {
    constexpr float Half = 14.5f; // of the square in Collider/BossCollider.prefab
    if (!isInBattle) return {};
    // The square is 29 wide and flat, with both corners at the height of the ground. The trigger
    // ring ends at 13, within the 14.5, so a hero who touches it is already inside the arena.
    Vector3 middle = battleGridObj->transform()->position(), corner = Vector3(1, 0, 1) * Half;
    return std::pair(middle - corner, middle + corner);
}

void CityMiddleBossBattleGrid::EnterBattleGrid() {
    isInBattle = true;
    owner.CreateBossCollier(areaBlock, pt); // at once, as a roll goes on during the warning
    Boss_Common::Announce(battleGridObj, {this, &CityMiddleBossBattleGrid::BeginFight});
}

void CityMiddleBossBattleGrid::BeginFight() {
    enterCheckTrigger->SetActive(false);
    Arrival::UseBossView();
    if (auto hero = GameContext::hero; hero && hero->PlayerCarrier) hero->PlayerCarrier->BeginToSearch();
    // He is woken only after the warning, and may be missing if he couldn't be created.
    if (m_Boss) m_Boss->EnterSearchState();
}

void CityMiddleBossBattleGrid::ExiteBattleGrid() {
    isInBattle = false;
    owner.HideBossCollider();
    Arrival::UseNormalView();
    InactiveBattleGrid();
    // The cells are shared, so this write through the copy in areaBlock reaches the city's own
    // block. It has to come before ShowWorldProgress, which takes a boss cell with bossId below 1
    // as won; the type stays Boss, so the total is unchanged.
    if (auto* vo = areaBlock.gridVos->Find(pt)) vo->bossId = 0; // nobody waits here any more
    auto& city = *CityAreaBlockManager::Instance().Data;
    ++city.Progress;
    CityHelper::ShowWorldProgress(true);
    CityCtrl::Instance().TosCompleteGrid(areaBlock.id, {pt});
    AnalyticsSdk::KillBoss(city.Difficulty, BossId);
}

void CityMiddleBossBattleGrid::ActiveBattleGrid() {
    isActive = true;
    enterCheckTrigger->SetActive(true);
}

// Turns off only the ring; ExiteBattleGrid uses it too, so a won cell doesn't call the hero to
// battle again.
void CityMiddleBossBattleGrid::InactiveBattleGrid() {
    isActive = false;
    enterCheckTrigger->SetActive(false);
}

} // namespace Tessar::OpenCity
