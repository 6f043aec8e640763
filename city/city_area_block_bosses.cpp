// Bosses that roam the city, and how it ends.

#include <algorithm>

#include "app/game.h"
#include "app/game_context.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "platform/core/random.h"
#include "platform/core/time.h"

namespace Tessar::OpenCity {

using platform::SceneObject;

// Init leaves this bag alone, so a new city goes on with the bosses that the one before hadn't
// drawn yet.
int CityAreaBlockManager::SelectRandomCityBoss() {
    auto& bag = m_CityMiddleBossList;
    if (bag.empty()) bag = GameContext::game->config.openCityConfig.cityBossSelectIndex;
    return bag.empty() ? 0 : platform::random::Take(bag);
}

bool CityAreaBlockManager::CheckMiddleBoss(const AreaBlockVo& block) {
    return std::ranges::any_of(
        *block.gridVos, [](auto& entry) { return entry.second.type == SpAreaType::Boss && entry.second.bossId > 0; });
}

bool CityAreaBlockManager::CheckBossTimeValid() const { return platform::time::SinceStart() >= _bossTime; }

// Both road tests come before the pt of either cell is read, because either ref may still be null.
void CityAreaBlockManager::CheckCityBoss(const AreaBlockVo& block, Pt) {
    if (!GameConst::EnableCityRoadBoss || CityBossPlay) return;
    if (!platform::RefCast<Road>(lastCityGrid) || !platform::RefCast<Road>(curCityGrid)) return;
    auto& config = GameContext::game->config.openCityConfig;
    if (CityHelper::GetWorldProgress() < config.cityBossProgress) return;
    if (RandomMananger::Instance().Next(0.0f, 1.0f) >= config.cityBossRate) return;
    if (CheckMiddleBoss(block) || !CheckBossTimeValid() || BattleCtrl.CurBattleArea) return;

    // There must be room to run.
    Pt before = lastCityGrid->pt, now = curCityGrid->pt, step = now - before;
    // A straight step is needed, as it sets the axis of the chase. Going from {5, 4} to {5, 5}
    // gives {0, 1}: then {5, 6} and {5, 7} must both be roads, and the chase starts with Up. A
    // cell outside the block has no grid and so counts as no road.
    if (step.x != 0 && step.y != 0) return;
    auto isRoad = [&](Pt pt) { return static_cast<bool>(platform::RefCast<Road>(GetCityGrid(block, pt))); };
    Pt ahead = step.x == 0 ? Pt{0, 2} : Pt{2, 0};
    if (isRoad(now + step) && isRoad(now + ahead))
        StartCityBoss(step.x == 0 ? Direction::Up : Direction::Right, now, block);
}

void CityAreaBlockManager::StartCityBoss(Direction direction, Pt pt, const AreaBlockVo& block) {
    for (auto& entity : _areaBlockEntities)
        if (entity && entity->gameObject()) entity->gameObject()->SetActive(false);
    BattleCtrl.BattleRoot()->SetActive(false);
    // The type is qualified because the member of the same name hides it inside the class. From
    // here on CheckCityBoss returns early.
    CityBossPlay = platform::Make<OpenCity::CityBossPlay>();
    CityBossPlay->SetGameObject(SceneObject::Create("CityBossPlay"));
    bool loop =
        RandomMananger::Instance().Next(0.0f, 1.0f) < GameContext::game->config.openCityConfig.cityBossRoadLoopRate;
    CityBossPlay->Generate(direction, pt, block, loop, 0);
}

// A chase that ends at 100 seconds with a cityBossCd of 60 lets the next one start from 160. The
// first block is looked up before WinCity, which clears the areas.
void CityAreaBlockManager::ExitCityBoss() {
    _bossTime = platform::time::SinceStart() + GameContext::game->config.openCityConfig.cityBossCd;
    BattleCtrl.BattleRoot()->SetActive(true);
    if (auto city = CurrentCity())
        if (auto* grids = AreaBlockEntityMap.Find(city->AreaBlocks[0]))
            for (auto& [pt, grid] : *grids) grid->gameObject()->SetActive(true);
    CityBossPlay = nullptr;
    WinCity();
    BattleCtrl.ClearBattle();
    TransitionHelper::ToHall();
}

void CityAreaBlockManager::WinCity() {
    CityCtrl::Instance().TosCompleteCityStep(); // while there is still a city to tell of
    EndCity();
}

void CityAreaBlockManager::ExitFinalBoss() { EndCity(); }

// The progress display goes even when no city is being played. The highest difficulty is kept:
// after 5, a win at 3 leaves worldDifficulty at 5.
void CityAreaBlockManager::EndCity() {
    CityHelper::ShowWorldProgress(false);
    if (!CurrentCity()) return;
    GameContext::worldDifficulty = std::max(GameContext::worldDifficulty, Data->Difficulty);
    Data->ClearAreas();
}

} // namespace Tessar::OpenCity
