/*
 * Sets up the places of the city that are fought for, runs the present fight and lends out its
 * walls and battlefields. LoadBattleCfg fills a block with boss grounds and with groups of road
 * cells, either divided anew or restored from records. The grids are owned by _grids, while
 * battleGridMap and CurBattleArea only point to them. A trigger leads to EnterBattle; from then on
 * OnUpdate drives the fight and ends it when nobody else will come and nobody is left alive.
 */
#include "city/city_area_battle_ctrl.h"

#include <algorithm>
#include <fmt/core.h>

#include "app/data/city_config.h"
#include "app/data/city_tables.h"
#include "app/data/data_loader.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "city/city_middle_boss_battle_grid.h"
#include "city/normal_battle_grid.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "platform/core/time.h"
#include "platform/navigation/navigation.h"
#include "platform/physics/collider.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar::OpenCity {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

Ref<SceneObject> CityAreaBattleCtrl::BattleRoot() {
    if (!_battleRoot) _battleRoot = SceneObject::Create("CityBattleRoot");
    return _battleRoot;
}

Ref<platform::Transform> CityAreaBattleCtrl::Holder(const std::string& name) {
    auto root = BattleRoot()->transform();
    auto holder = root->Find(name);
    return holder ? holder : SceneObject::Create(name, root)->transform();
}

// ---- where the fights wait

void CityAreaBattleCtrl::LoadBattleCfg(const AreaBlockVo& areaBlock) {
    // The block needs its entry first: the lines below and PrepareRoads use what Find returns
    // without a test.
    battleGridMap.Set(areaBlock, {});
    for (auto& [pt, vo] : *areaBlock.gridVos) {
        if (vo.type != SpAreaType::Boss || vo.bossId < 1) continue;
        auto boss = platform::Make<CityMiddleBossBattleGrid>(areaBlock, pt, *this, vo.bossId);
        auto& grid = *boss;
        _grids.push_back(std::move(boss));
        battleGridMap.Find(areaBlock)->Set(pt, &grid);
        grid.InitBossBattleGrid();
    }
    // No records means that the block has not been divided yet; otherwise the saved division is
    // used again, so that won fights stay won.
    if (areaBlock.BattleVos->empty()) LinkRoads(areaBlock);
    else RestoreRoads(areaBlock);
}

Ref<NormalCityBattleGrid> CityAreaBattleCtrl::AddRoad(const AreaBlockVo& areaBlock, Pt pt) {
    auto road = platform::Make<NormalCityBattleGrid>(areaBlock, pt, *this);
    Ref<NormalCityBattleGrid> grid = road.get();
    _grids.push_back(std::move(road));
    return grid;
}

void CityAreaBattleCtrl::LinkRoads(const AreaBlockVo& areaBlock) {
    OrderedMap<Pt, Ref<NormalCityBattleGrid>> roads;
    // All road cells are made before any is grouped, because ConfigLinkGrid gets the whole map to
    // choose from.
    for (auto& [pt, vo] : *areaBlock.gridVos)
        if (vo.type == SpAreaType::Road) roads.Set(pt, AddRoad(areaBlock, pt));
    int most = static_cast<int>(GameContext::game->config.openCityConfig.cityBattleGridSetting);
    for (auto& [pt, road] : roads) {
        if (road->leaderGrid) continue;
        road->ConfigLinkGrid(roads, most);
        auto record = std::make_shared<BattleGridVo>();
        record->pt = pt;
        // The two lists run in step: entry i of both belongs to one cell, and RestoreRoads reads
        // them that way.
        for (auto& cell : road->rangeBattleGrids) {
            cell->ChooseDecorate();
            record->rangePtList.push_back(cell->pt);
            record->rangeDecorateList.push_back(cell->decorateIndex);
        }
        record->DecorateId = road->decorateIndex;
        areaBlock.BattleVos->push_back(record);
        PrepareRoads(areaBlock, *road);
    }
    utils::Debugger::Log("城市原战斗块为： {0} ; 城市共被分割为: {1}战斗块", roads.Count(),
                         areaBlock.BattleVos->size());
}

void CityAreaBattleCtrl::RestoreRoads(const AreaBlockVo& areaBlock) {
    for (auto& record : *areaBlock.BattleVos) {
        if (record->Complete) continue;
        auto leader = AddRoad(areaBlock, record->pt);
        for (size_t i = 0; i < record->rangePtList.size(); ++i) {
            Pt pt = record->rangePtList[i];
            // The leader is in its own list and must not be made twice.
            auto cell = pt == record->pt ? leader : AddRoad(areaBlock, pt);
            if (i < record->rangeDecorateList.size()) cell->decorateIndex = record->rangeDecorateList[i];
            cell->leaderGrid = leader;
            leader->rangeBattleGrids.push_back(cell);
        }
        // Set only if the list held the leader's own cell; a record without it gets no fight.
        if (leader->leaderGrid) PrepareRoads(areaBlock, *leader);
    }
}

void CityAreaBattleCtrl::PrepareRoads(const AreaBlockVo& areaBlock, NormalCityBattleGrid& leader) {
    // Only the leader is entered, so a group is found by its leader's cell and by none of its
    // others.
    battleGridMap.Find(areaBlock)->Set(leader.pt, &leader);
    leader.InitNormalBattleGrid();
    for (auto& cell : leader.rangeBattleGrids) cell->CreateDecorate();
}

void CityAreaBattleCtrl::ClearBattle() {
    _heroWasFree = 0;
    CurBattleArea = nullptr;
    // The map points into _grids, so it is emptied first. The pools go too, as their objects hang
    // below the root; normalBattleCfgMap stays, since it holds no scene objects.
    battleGridMap.Clear();
    _grids.clear();
    cityColliders.clear();
    bossColliders.clear();
    battleTransMap.clear();
    if (_battleRoot) _battleRoot->Destroy();
}

ICityBattleGrid* CityAreaBattleCtrl::Find(const AreaBlockVo& areaBlock, Pt pt) {
    auto* grids = battleGridMap.Find(areaBlock);
    auto* grid = grids ? grids->Find(pt) : nullptr;
    return grid ? *grid : nullptr;
}

void CityAreaBattleCtrl::SetBattleGridActiveState(const AreaBlockVo& areaBlock, Pt pt, bool active) {
    auto* grid = Find(areaBlock, pt);
    if (!grid) return;
    if (active) grid->ActiveBattleGrid();
    else grid->InactiveBattleGrid();
}

void CityAreaBattleCtrl::OverViewMiddleBoss() {
    std::vector<Ref<platform::Transform>> targets;
    for (auto& grid : _grids)
        if (grid->battleGridType == BattleGridType::BossBattleGrid && grid->battleGridObj)
            targets.push_back(grid->battleGridObj->transform());
    if (targets.empty()) utils::Debugger::Log("场景内没有Boss了");
    else GameContext::game->SetSublens(targets);
}

// ---- the present fight

static void ShowWaysOut(bool show) {
    auto main = UI::Panel<UIMain>();
    if (!main) return;
    main->ShowHomeBtn(show);
    main->CloseWays(!show);
}

void CityAreaBattleCtrl::EnterBattle(const AreaBlockVo& areaBlock, Pt pt) {
    auto* grid = Find(areaBlock, pt);
    // A trigger may report again while the fight is on, or on a ground that needs none now;
    // neither starts anything.
    if (!grid || grid->isInBattle || !grid->needBattle()) return;
    CurBattleArea = grid;
    if (auto plane = GameContext::NavPlane) // enemies come from all over that ground
        plane->transform()->SetPosition(grid->battleGridObj->transform()->position());
    grid->EnterBattleGrid();
    ShowWaysOut(false);
}

bool CityAreaBattleCtrl::HeroArrives() const {
    constexpr float QuietTime = 4; // seconds
    // The count runs only while the hero takes input: 3 free seconds followed by a long pause are
    // still 3, so he stays newly arrived for one more.
    return _heroWasFree < QuietTime;
}

void CityAreaBattleCtrl::OnUpdate() {
    if (auto hero = GameContext::hero; hero && hero->EnableInput()) _heroWasFree += platform::time::Delta();
    // The fight moves first, so enemies that it adds in this frame are counted before the end is
    // checked.
    if (CurBattleArea) CurBattleArea->StayBattleGrid();
    CheckBattleEnd();
}

void CityAreaBattleCtrl::CheckBattleEnd() {
    // Between waves nobody may be alive, so an empty ground alone does not end the fight.
    if (!CurBattleArea || !CurBattleArea->hasCreateAllEnemy()) return;
    if (EnemyManager::Instance().GetAliveAreaEnemyList(CurBattleArea).empty()) ExitBattle();
}

void CityAreaBattleCtrl::ExitBattle() {
    utils::Debugger::Log("退出战斗区域");
    // Taken out before ExiteBattleGrid runs, so code called from there already finds no fight.
    if (auto area = std::exchange(CurBattleArea, nullptr)) {
        utils::Debugger::Log("当前战斗区域 -> {0},{1}", area->pt.x, area->pt.y);
        area->ExiteBattleGrid();
        if (auto cell = CityAreaBlockManager::Instance().curCityGrid) cell->OnEnter(); // the plane is his again
    }
    ShowWaysOut(true);
}

void CityAreaBattleCtrl::LeaveBattle() {
    // The cast gives null for a road or for no fight, so only a boss ground that no longer needs
    // fighting is left this way.
    auto ground = platform::RefCast<CityMiddleBossBattleGrid>(CurBattleArea);
    if (ground && !ground->needBattle()) ExitBattle();
}

// ---- what fights borrow

namespace {

// One that is switched off, else a new one, which may be null.
template <class Make> Ref<SceneObject> Lend(std::vector<Ref<SceneObject>>& pool, Make make) {
    // Switching an object off gives it back to its pool, as the Hide methods do. A failed make is
    // not stored, so the pool gets no nulls and the next call tries again.
    auto found = std::ranges::find_if(pool, [](auto& object) { return !object->activeSelf(); });
    if (found == pool.end()) {
        auto fresh = make();
        if (fresh) pool.push_back(fresh);
        return fresh;
    }
    (*found)->SetActive(true);
    return *found;
}

} // namespace

void CityAreaBattleCtrl::CreateNormalBoxCollider(const ColliderConfig& config) {
    auto wall = Lend(cityColliders, [&] {
        auto fresh = SceneObject::Create("CityCollider", Holder("Colliders"));
        fresh->SetTag(GameTag::Wall);
        fresh->SetLayer(GameLayer::Wall);
        auto box = fresh->AddComponent<platform::BoxCollider>();
        // The box is 4 high, so a centre at 2 stands it on the ground, from 0 to 4.
        box->SetCenter({0, 2, 0});
        box->SetSize({CityVo::CellSize, 4, 1});
        fresh->AddComponent<platform::NavigationObstacle>()->SetSize(box->size);
        ResourceManager::Instance().Instantiate("Prefabs/OpenWold/BattleNormalArea/AirWall.prefab", fresh->transform());
        return fresh;
    });
    // Set at each loan, since a wall that was used before keeps its last state.
    for (auto* light : wall->transform()->Children()) light->gameObject()->SetActive(config.isSeen);
    wall->transform()->SetPosition(config.center);
    wall->transform()->SetEulerAngles({0, config.Direction == WallDirection::Vertical ? 90.0f : 0.0f, 0});
}

void CityAreaBattleCtrl::CreateBossCollier(const AreaBlockVo& areaBlock, Pt pt) {
    auto ground = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, pt);
    auto wall = Lend(bossColliders, [&] {
        return ResourceManager::Instance().Instantiate("Prefabs/OpenWold/Collider/BossCollider.prefab",
                                                       BattleRoot()->transform());
    });
    if (wall && ground) wall->transform()->SetPosition(ground->transform()->position());
    PetManager::CallThroughDoor();
}

void CityAreaBattleCtrl::HideBattleCollider() {
    for (auto& wall : cityColliders) wall->SetActive(false);
}

void CityAreaBattleCtrl::HideBossCollider() {
    for (auto& wall : bossColliders) wall->SetActive(false);
}

Ref<platform::Transform> CityAreaBattleCtrl::CreateBattleTrans(int id, Vector3 pos, Vector3 angel) {
    auto field = Lend(battleTransMap[id], [&] {
        auto fresh = ResourceManager::Instance().Instantiate(
            fmt::format("Prefabs/OpenWold/BattleNormalArea/{}.prefab", id), Holder("BattleTrans"));
        if (fresh) fresh->SetName("BattleField_" + std::to_string(id));
        return fresh;
    });
    if (!field) return nullptr;
    field->transform()->SetPosition(pos);
    field->transform()->SetEulerAngles(angel);
    return field->transform();
}

// Loads the configuration of an id once and adds the enemy rows whose width and height both equal
// its own; a row of 2 by 1 does not suit 1 by 2.
std::shared_ptr<const NormalBattleCfg> CityAreaBattleCtrl::GetNormalBattleCfg(int id) {
    auto& known = normalBattleCfgMap[id];
    if (known) return known;
    auto config = std::make_shared<NormalBattleCfg>();
    config->id = id;
    config->battleCfg = ResourceManager::Instance().SyncLoad<CityAreaBattleConfig>(
        fmt::format("Prefabs/Config/OpenWorld/Battle/{}.asset", id));
    if (!config->battleCfg) utils::Debugger::LogError("未能正常读取编号为{0}的战斗配置", id);
    else
        for (auto& row : DataLoader::Instance().GetCityEnemy())
            if (row->width == config->battleCfg->width && row->height == config->battleCfg->height)
                config->enemyCos.push_back(row);
    // Kept even when the asset failed to load, so the error is logged once and the result is not
    // null; the caller has to test battleCfg.
    known = config;
    return known;
}

} // namespace Tessar::OpenCity
