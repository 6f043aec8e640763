/*
 * Prepares and runs ambushes on cells of street. ConfigLinkGrid makes one cell the leader of a
 * group, InitNormalBattleGrid gives the leader an object and a trigger, and CreateDecorate then
 * gives a cell its battle and perhaps props, which hang on the leader's object and so need it
 * first. The leader passes the start, the frames and the end of a fight on to its cells, while
 * each cell keeps its own timer, waves and counts of enemies. Enemies come from routines that run
 * on the leader's object.
 */
#include "city/normal_battle_grid.h"

#include <algorithm>
#include <array>
#include <fmt/core.h>

#include "app/data/city_config.h"
#include "app/data/city_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_area_battle_ctrl.h"
#include "city/city_area_block_manager.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "city/house.h"
#include "combat/property.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/debugger.h"
#include "foundation/engine_wrappers.h"
#include "platform/core/random.h"
#include "platform/core/time.h"
#include "ui/ui.h"
#include "ui/ui_battle_result.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar::OpenCity {

using platform::Ref;
using platform::Vector3;
namespace random = platform::random;

NormalCityBattleGrid::NormalCityBattleGrid(const AreaBlockVo& area, Pt pt, CityAreaBattleCtrl& owner)
    : ICityBattleGrid(area, pt, owner, BattleGridType::NormalBattleGrid) {}

Vector3 NormalCityBattleGrid::Center() const { return CityAreaBlockManager::Instance().CellCenter(areaBlock, pt); }

// A cell without a piece of street counts as unturned.
float NormalCityBattleGrid::Heading() const {
    auto road = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, pt);
    return road ? road->transform()->eulerAngles().y : 0;
}

// Takes BuildCellSize as a coordinate: with 5 it is cell (5,5) of block 1.
bool NormalCityBattleGrid::IsArrival() const {
    int middle = CityAreaBlockManager::Instance().Data->BuildCellSize;
    return areaBlock.id == 1 && pt == Pt{middle, middle};
}

// ---- before the fight

void NormalCityBattleGrid::ChooseDecorate() {
    auto road = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, pt);
    if (!road || road->config->decoratePath.empty() || road->config->decorateIndex.empty() || IsArrival()) return;
    // At 0.5 or above the index stays 0, and CreateDecorate then treats the cell as plain street.
    if (random::Value() < 0.5f) decorateIndex = random::Any(road->config->decorateIndex);
}

// The leader joins itself first, so rangeBattleGrids[0] is the leader and its own leaderGrid is
// set, too. CreateDecorate and CreateEnemyWeave reach the object through leaderGrid without asking
// who leads.
void NormalCityBattleGrid::Join(Ref<NormalCityBattleGrid> cell) {
    cell->leaderGrid = this;
    rangeBattleGrids.push_back(cell);
}

// The way from cell to cell turns at each step and never goes in the same direction twice: after three steps the cells
// form a square.
void NormalCityBattleGrid::ConfigLinkGrid(const OrderedMap<Pt, Ref<NormalCityBattleGrid>>& roads, int most) {
    constexpr std::pair<Direction, Pt> Ways[] = {
        {Direction::Left, {-1, 0}}, {Direction::Right, {1, 0}}, {Direction::Down, {0, -1}}, {Direction::Up, {0, 1}}};
    // This needs opposite directions to have numbers of the same parity. Then the third step can
    // only be the reverse of the first: Left, Up, Right from (4,4) passes (3,4) and (3,5) and ends
    // at (4,5).
    auto axis = [](Direction direction) { return static_cast<int>(direction) % 2; };
    std::vector<Direction> steps;
    Cells chain{this};
    while (steps.size() < 3) {
        std::vector<std::pair<Direction, Ref<NormalCityBattleGrid>>> free;
        for (auto& [direction, step] : Ways) {
            auto* cell = roads.Find(chain.back()->pt + step);
            // Leaders are set only after the loop, so the start still looks free here and is
            // excluded by itself.
            if (!cell || (*cell)->leaderGrid || *cell == this || std::ranges::count(steps, direction)) continue;
            if (steps.empty() || axis(steps.back()) != axis(direction)) free.emplace_back(direction, *cell);
        }
        if (free.empty()) break;
        auto& [direction, next] = random::Any(free);
        steps.push_back(direction);
        chain.push_back(next);
    }
    // A chain of 4 with `most` 2 keeps the first 2. A `most` of 0 or less still leaves the leader.
    // Cells that are cut off were not joined yet and stay free for other ambushes.
    size_t count = chain.size() == 3 ? 2 : chain.size(); // there are no fights for three cells
    chain.resize(std::min(count, static_cast<size_t>(std::max(1, most))));
    for (auto& cell : chain) Join(cell);
}

void NormalCityBattleGrid::InitNormalBattleGrid() {
    Vector3 middle(0);
    // Each centre adds its share: x of 0 and 20 give 0 + 10 = 10. The group has to be linked
    // before, since without cells the middle would stay at the origin.
    for (auto& cell : rangeBattleGrids) middle += cell->Center() / static_cast<float>(rangeBattleGrids.size());
    MakeObject(fmt::format("BattleGrid_({},{})", pt.x, pt.y), middle);
    battleGridObj->AddComponent<EngineNative::BaseScript>(); // enemies are on their way only as long as this is here

    auto count = rangeBattleGrids.size();
    enterCheckTrigger = ResourceManager::Instance().Instantiate(
        fmt::format("Prefabs/OpenWold/Collider/BattleTriggerSize_{}.prefab", count), battleGridObj->transform());
    if (!enterCheckTrigger) return;
    // Two cells in a row along x need the trigger turned by a quarter. Other groups use it as it
    // is.
    bool liesAlongX = count == 2 && rangeBattleGrids[0]->pt.y == rangeBattleGrids[1]->pt.y;
    enterCheckTrigger->transform()->SetLocalEulerAngles({0, liesAlongX ? 90.0f : 0.0f, 0});
    WatchTrigger();
}

void NormalCityBattleGrid::CreateDecorate() {
    if (IsArrival()) decorateIndex = 0; // stored cities may have one
    auto& battles = GameContext::game->config.openCityConfig.cityBattleNumCfg.OneGridBattleNumList;
    // A decorated cell takes the battle with the number of its props: 3 gives battle 3. A plain
    // one draws from the list, or asks for 0 if the list is empty. This stands before the returns
    // below because the fight reads NormalBattleCfg in plain cells as well.
    NormalBattleCfg = owner.GetNormalBattleCfg(decorateIndex || battles.empty() ? decorateIndex : random::Any(battles));
    if (!decorateIndex) return;
    auto road = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, pt);
    if (!road) return;
    auto props = ResourceManager::Instance().Instantiate(
        fmt::format("{}{}.prefab", CityHelper::PathInStyle(road->config->decoratePath), decorateIndex),
        leaderGrid->battleGridObj->transform());
    if (!props) return;
    // The parent stands in the middle of the group, so the props are placed in world space at
    // their own cell.
    props->transform()->SetPosition(Center());
    props->transform()->SetEulerAngles({0, Heading(), 0});
    battleAreaTrans = props->transform()->Find("EnemyPoint");
}

// ---- the fight

bool NormalCityBattleGrid::needBattle() {
    return random::Value() <= GameContext::game->config.openCityConfig.enterBattleRate;
}

// Tells whether all waves have come, not whether they are beaten. An enemy counts in totalEnemyNum
// before its routine starts and in curEnemyNum once it is here, so 5 against 4 means that one is
// still on its way. A cell without a battleCfg has no waves and passes with 0 and 0.
bool NormalCityBattleGrid::hasCreateAllEnemy() const {
    return std::ranges::all_of(rangeBattleGrids, [](auto& cell) {
        auto& config = cell->NormalBattleCfg->battleCfg;
        return (!config || cell->hasCreateBattleIndex.size() == config->battleGroups.size()) &&
               cell->curEnemyNum == cell->totalEnemyNum;
    });
}

std::optional<std::pair<Vector3, Vector3>> NormalCityBattleGrid::Bounds() const {
    if (!isInBattle) return {};
    // Half a cell is added around the outermost centres, in x and z but not in height. With cells
    // of 20, centres at x 0 and 20 reach from -10 to 30.
    Vector3 low = Center(), high = low, half = Vector3(1, 0, 1) * (CityVo::CellSize / 2);
    for (auto& cell : rangeBattleGrids) {
        low = glm::min(low, cell->Center());
        high = glm::max(high, cell->Center());
    }
    return std::pair(low - half, high + half);
}

// Called on the leader, whose list holds the cells, and after InitNormalBattleGrid has made the
// trigger. The trigger is off during the fight.
void NormalCityBattleGrid::EnterBattleGrid() {
    utils::Debugger::Log("进入普通战斗地块 [{0},{1}]", pt.x, pt.y);
    isInBattle = true;
    CreateBattleAreaCollider();
    enterCheckTrigger->SetActive(false);
    if (auto hero = GameContext::hero; hero && hero->PlayerCarrier) hero->PlayerCarrier->BeginToSearch();
    for (auto& cell : rangeBattleGrids) cell->StartBattle();
}

// Around all cells, not between them.
void NormalCityBattleGrid::CreateBattleAreaCollider() {
    constexpr float Half = CityVo::CellSize / 2;
    std::vector<ColliderConfig> walls;
    for (auto& cell : rangeBattleGrids) {
        for (Pt step : {Pt{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            auto beyond = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, cell->pt + step);
            auto house = beyond ? beyond->gameObject()->GetComponent<Build::House>() : nullptr;
            bool isHouse = house && house->front == 0; // else there is a forecourt, on which one could walk
            auto side = Vector3(static_cast<float>(step.x), 0, static_cast<float>(step.y)) * Half;
            ColliderConfig wall{cell->Center() + side, step.x ? WallDirection::Vertical : WallDirection::Horizontal,
                                !isHouse};
            // A border between two cells of the group is proposed by both, and the second proposal
            // removes the first. Two cells propose 8 walls and keep 6, four in a square propose 16
            // and keep 8. For this the two must compare equal, so whatever goes into a wall has to
            // come out the same from either side.
            if (std::erase(walls, wall) == 0) walls.push_back(wall);
        }
    }
    for (auto& wall : walls) owner.CreateNormalBoxCollider(wall);
    PetManager::CallThroughDoor();
}

void NormalCityBattleGrid::StartBattle() {
    // Props with an EnemyPoint have already set battleAreaTrans. Other cells get a field from the
    // owner here, at each start, because ExiteBattleGrid drops it.
    if (!battleAreaTrans && NormalBattleCfg->battleCfg)
        battleAreaTrans =
            owner.CreateBattleTrans(NormalBattleCfg->battleCfg->battlePointId, Center(), {0, Heading(), 0});
    beginToCreateEnemy = true;
    createEnemyTimer = 0;
    hasCreateBattleIndex.clear();
    totalEnemyNum = curEnemyNum = 0;
}

void NormalCityBattleGrid::StayBattleGrid() {
    for (auto& cell : rangeBattleGrids) cell->CheckStayBattle();
}

void NormalCityBattleGrid::CheckStayBattle() {
    if (!beginToCreateEnemy || !NormalBattleCfg->battleCfg) return;
    // Adds the time of a frame, so it must run once per frame.
    createEnemyTimer += platform::time::Delta();
    auto& waves = NormalBattleCfg->battleCfg->battleGroups;
    // Waves need not be sorted by time, and several may come in one frame. beginToCreateEnemy is
    // read again each time because a wave without fitting enemies asks the owner to end the fight.
    for (int i = 0; i < static_cast<int>(waves.size()) && beginToCreateEnemy; ++i)
        if (createEnemyTimer >= waves[i].CreateEnemyTimer && !std::ranges::count(hasCreateBattleIndex, i))
            CreateEnemyWeave(i);
}

void NormalCityBattleGrid::CreateEnemyWeave(int index) {
    // Noted before anything can fail, so that a wave that brings nobody is not tried again in the
    // next frame.
    hasCreateBattleIndex.push_back(index);
    auto& wave = NormalBattleCfg->battleCfg->battleGroups[index];
    auto rows = NormalBattleCfg->enemyCos;
    int difficulty = CityAreaBlockManager::Instance().Data->Difficulty;
    // Works on a copy, as the configuration is shared. What remains is of the wave's group and not
    // above the city's difficulty: at 3, a row of 4 goes. Count must hold two numbers, the enemy's
    // id and how many come.
    std::erase_if(rows, [&](auto& row) {
        return row->difficulty > difficulty || row->GroupType != wave.enemyGroupType || row->Count.size() < 2;
    });
    if (rows.empty()) {
        utils::Debugger::LogError("战斗格子{0},{1}未获取合适的敌人配置，请检查城市敌人配置表", pt.x, pt.y);
        return owner.ExitBattle();
    }

    auto& row = *random::Any(rows);
    auto names = wave.EnemyBorthPointList;
    // Reversed half of the time, so that a row with fewer enemies than points does not always use
    // the same ones. Of 5 points a count of 3 keeps 3, a count of 8 keeps 5 and a negative one
    // keeps none.
    if (random::Value() <= 0.5f) std::ranges::reverse(names);
    names.resize(std::min<size_t>(names.size(), std::max(0, row.Count[1])));
    for (size_t i = 0; i < names.size(); ++i) {
        auto& name = names[i];
        auto point = battleAreaTrans ? battleAreaTrans->Find(name) : nullptr;
        if (!point) return utils::Debugger::Log("怪物生成点{0}不存在", name);
        // Counted before the routine starts, so that hasCreateAllEnemy waits for it. CreateEnemy
        // takes it back if no enemy could be made.
        ++totalEnemyNum;
        // Only the leader's object has this script.
        auto script = leaderGrid->battleGridObj->GetComponent<EngineNative::BaseScript>();
        auto& entrances = wave.EnemyBorthTypeList;
        auto entrance = i < entrances.size() ? entrances[i] : EnemyBorthType::Immediately;
        script->StartRoutine(CreateEnemy(this, row.Count[0], point, entrance, 0, row.moveType));
    }
}

platform::Routine NormalCityBattleGrid::CreateEnemy(Ref<NormalCityBattleGrid> grid, int id,
                                                    Ref<platform::Transform> point, EnemyBorthType entrance,
                                                    float delayTime, int fixMoveType) {
    co_await platform::Seconds{delayTime};
    // The fight may have ended or the cell may be gone after the wait. That is why the routine is
    // static and gets the cell as a Ref.
    if (!grid || !grid->beginToCreateEnemy) co_return;
    auto enemy = EnemyManager::Instance().SyncSpwanEnemyById(id, point->position(), nullptr, entrance);
    if (!enemy) { // the manager has told
        --grid->totalEnemyNum;
        co_return;
    }
    ++grid->curEnemyNum;
    enemy->FixMoveType = fixMoveType;
    enemy->transform()->SetEulerAngles(point->eulerAngles());
    if (platform::RefCast<Boss_Common>(enemy)) enemy->EnterSearchState();
}

void NormalCityBattleGrid::ExiteBattleGrid() {
    isInBattle = false;
    for (auto& cell : rangeBattleGrids) {
        cell->beginToCreateEnemy = false;
        cell->isRecovering = true;
        cell->recoverTimer = 0;
        // A field from the owner is hidden and forgotten, while the EnemyPoint of props stays for
        // as long as they stand.
        if (!cell->decorateIndex && cell->battleAreaTrans)
            cell->battleAreaTrans->gameObject()->SetActive(false); // for the next fight
        if (!cell->decorateIndex) cell->battleAreaTrans = nullptr;
        if (auto* vo = areaBlock.gridVos->Find(cell->pt)) vo->battleComplete = true;
    }
    std::vector<Pt> won;
    // Looks for the leader's own place only. Without a record the list goes out empty.
    auto record = std::ranges::find(*areaBlock.BattleVos, pt, [](auto& battle) { return battle->pt; });
    if (record != areaBlock.BattleVos->end()) {
        (*record)->Complete = true;
        won.push_back(pt);
    }
    CityCtrl::Instance().TosCompleteGrid(areaBlock.id, won);
    owner.HideBattleCollider();
    CityHelper::ShowWorldProgress(true);

    // Everything that must be kept is stored by now, so a missing hero costs only the search's end
    // and the banner.
    auto hero = GameContext::hero;
    if (!hero) return;
    if (hero->PlayerCarrier) hero->PlayerCarrier->EndSearch();
    UI::Open(UI::BattleResult);
    if (auto banner = UI::Panel<UIBattleResult>())
        banner->ShowComplete(hero->propertyMgr->UnitProperty.hp >= hero->HpMax());
}

// So far nothing asks for this: each ambush is fought once.
void NormalCityBattleGrid::RecoverBattleGrid() {
    recoverTimer += platform::time::Delta();
    // The timer starts at 0 when the fight ends, so the first frame with a positive Delta is
    // enough. Clearing isRecovering makes this happen once per fight.
    if (!isRecovering || recoverTimer <= 0) return;
    isRecovering = false;
    if (isActive && enterCheckTrigger) enterCheckTrigger->SetActive(true);
}

void NormalCityBattleGrid::CreateTank(Ref<platform::Transform> battleField) {
    constexpr std::array Tanks{1001, 1002, 1003, 1004, 1005};
    auto hero = GameContext::hero;
    // The draw comes last and lets about one in twenty through. The test for children must precede
    // random::Any below, which needs something to choose from.
    if (!battleField || battleField->Children().empty() || !hero || hero->PlayerCarrier || random::Value() <= 0.95f)
        return;
    auto* point = random::Any(battleField->Children());
    Carrier::CarrierCtrl::Instance().CreateEmptyCarrier(random::Any(Tanks), point->position(), point->eulerAngles());
}

} // namespace Tessar::OpenCity
