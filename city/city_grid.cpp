/*
 * Builds the objects on a city's cells and links them to the cell data of their block. The factory
 * fills in block, cell and config and gives the object its body; Init then lays triggers along the
 * edges, and InitNearGrid collects the neighbours once they all exist. When the hero touches an
 * edge, the grid passes its block and cell on to CityAreaBlockManager. The cells are shared
 * through gridVos, so what is written there outlives the object.
 */
#include "city/city_grid.h"

#include <algorithm>

#include "app/data/city_tables.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "foundation/debugger.h"
#include "foundation/engine_wrappers.h"
#include "foundation/game_const.h"
#include "hall/hub_triggers.h"
#include "platform/physics/collider.h"
#include "units/game_util.h"
#include "units/player.h"

namespace Tessar::OpenCity {

using platform::Ref;
using platform::SceneObject;
using platform::Vector3;

void CityGridCommon::Init() {
    // A grid of 1 x 1 cells is 15 wide, so its strips are centred 6.5 from the middle and are 12
    // long and 1 thick. They reach from 6 to 7 outwards and from -6 to 6 along the edge, so they
    // meet at the corners without overlapping. Raising the centre by half the height puts their
    // foot at 0.
    constexpr float Inside = 1, Corner = 1.5f, Height = 5;
    float width = static_cast<float>(config->width) * CityVo::CellSize;
    float depth = static_cast<float>(config->hight) * CityVo::CellSize;
    float x = width / 2 - Inside, z = depth / 2 - Inside;
    Vector3 alongZ(1, Height, depth - 2 * Corner), alongX(width - 2 * Corner, Height, 1);
    checkObjs.clear();
    for (auto& [place, size] : {std::pair{Vector3(-x, 0, 0), alongZ},
                                {Vector3(0, 0, -z), alongX},
                                {Vector3(x, 0, 0), alongZ},
                                {Vector3(0, 0, z), alongX}}) {
        auto edge = SceneObject::Create("CheckTirgger", transform());
        edge->transform()->SetLocalPosition(place + Vector3(0, Height / 2, 0));
        auto box = edge->AddComponent<platform::BoxCollider>();
        box->SetSize(size);
        box->SetTrigger(true);
        edge->AddComponent<EngineNative::TriggerWrapper>()->TriggerEnterAction = {this, &CityGridCommon::OnEdge};
        checkObjs.push_back(edge);
    }
    IsActive = true;
    // The flag is kept in the cell data, so a grid that is built after the way has opened shows
    // the portal again.
    auto* grid = areaBlock.gridVos->Find(pt);
    if (grid && grid->bossId == GameConst::CityFinalBossFlag) ShowBossTransport(areaBlock.finalBossId);
}

void CityGridCommon::OnEdge(const std::any&, Ref<platform::Collider> other) {
    if (!GameUtil::CheckPlayer(other, false)) return;
    auto& city = CityAreaBlockManager::Instance();
    if (city.EnterCityGrid(areaBlock, pt)) city.CheckCityBoss(areaBlock, pt);
}

void CityGridCommon::InitNearGrid() {
    nearGrids.clear();
    // Both loops run one cell past the footprint on each side, so 2 x 1 cells give 4 x 3 lookups,
    // corners and the grid itself included. Cells outside the block are skipped. Further cells of
    // a large building lead to its parent cell, and the search before push_back keeps such a
    // building from being listed twice.
    for (int dx = -1; dx <= config->width; ++dx) {
        for (int dy = -1; dy <= config->hight; ++dy) {
            auto* vo = areaBlock.gridVos->Find(pt + Pt{dx, dy});
            if (!vo) continue;
            bool isPart = vo->type == SpAreaType::SPBuildEx;
            auto grid = CityAreaBlockManager::Instance().GetCityGrid(areaBlock, isPart ? vo->parentPt : vo->pt);
            if (!grid) {
                if (!isPart) utils::Debugger::LogError("{0},{1},{2},{3}", pt.x, dx, pt.y, dy);
            } else if (std::ranges::find(nearGrids, grid) == nearGrids.end()) {
                nearGrids.push_back(grid);
            }
        }
    }
}

void CityGridCommon::OnEnter() {
    if (CityAreaBlockManager::Instance().BattleCtrl.CurBattleArea) return; // it has the plane
    // In the lowest row of the block there is no cell below, and the plane stays where it was.
    if (areaBlock.gridVos->Find(pt - Pt{0, 1}) && GameContext::NavPlane)
        GameContext::NavPlane->transform()->SetPosition(transform()->position());
}

void CityGridCommon::ShowBossTransport(int bossId) {
    if (!_finalBossPortal) {
        auto portal =
            ResourceManager::Instance().Instantiate("Prefabs/OpenWold/City01/House/BossPortal.prefab", transform());
        if (!portal) return;
        portal->transform()->SetLocalPosition(Vector3(0));
        portal->transform()->SetEulerAngles(Vector3(0));
        _finalBossPortal = portal->GetComponentInChildren<EnterBossMode>(true);
    }
    // A later call reuses the portal and only changes the boss it leads to.
    if (_finalBossPortal) _finalBossPortal->bossId = bossId;
}

platform::Own<Build::ICityGrid> Build::CityGridFactory::CreateCityGrid(const AreaBlockVo& block, Pt pt,
                                                                       std::shared_ptr<const CityBuildCo> config) {
    constexpr int RoadKind = 2;
    platform::Own<ICityGrid> grid;
    if (config->type == RoadKind) grid = platform::Make<Road>();
    else grid = platform::Make<Build_Common>();
    grid->areaBlock = block;
    grid->pt = pt;
    grid->SetGameObject(ResourceManager::Instance().Instantiate(CityHelper::PrefabPath(*config, pt)));
    // Moved last, since PrefabPath still reads the config above. It must not be null, and Init is
    // left to the caller.
    grid->config = std::move(config);
    return grid;
}

void AreaBlockObject::OnExitTrigger(const std::any&, Ref<platform::Collider> other) {
    if (!GameUtil::CheckPlayer(other, false)) return;
    // Off before the block is left, so the same passage isn't reported twice.
    exitTrigger->SetActive(false);
    CityAreaBlockManager::Instance().LeaveBlock(index);
}

} // namespace Tessar::OpenCity
