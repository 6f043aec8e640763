/*
 * Keeps the scene of the open city in step with its record and with the hero who walks through it.
 * Init and InitialAreaBlockData fill the record, GenInitialAreaBlockEntity turns it into objects,
 * and EnterCityGrid then follows the hero from cell to cell and switches the cells around him on
 * and off. DoUpdate drives the fights, a running chase and the see-through buildings. The record
 * needs blocks before the scene is built; the list of entities shares its indices with the record,
 * and the map holds the cells that stand on them.
 */
#include "city/city_area_block_manager.h"

#include <algorithm>

#include "app/audio_manager.h"
#include "app/data/city_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "city/build_occlusion.h"
#include "city/city_ctrl.h"
#include "city/city_helper.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "platform/physics/physics.h"
#include "platform/render/camera.h"
#include "platform/render/light.h"
#include "platform/scene/layers.h"
#include "platform/scene/scene.h"
#include "ui/mini_map.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar::OpenCity {

using platform::Ref;
using platform::Vector3;

// A record without blocks counts as no city, so a caller that gets one may read AreaBlocks[0]
// unchecked.
std::shared_ptr<CityVo> CityAreaBlockManager::CurrentCity() {
    auto city = Exists() ? Instance().Data : nullptr;
    return city && !city->AreaBlocks.empty() ? city : nullptr;
}

void CityAreaBlockManager::Init(const OpenCityConfig& cfg, int cityId) {
    if (Data) Data->ClearAll();
    else Data = std::make_shared<CityVo>();
    Data->Init(cfg, cityId);
    // ClearBattle has to come before the fresh controller, which no longer knows the old fights.
    // The assignment also sets the hero's free time back to 0.
    BattleCtrl.ClearBattle();
    BattleCtrl = {};
    _cacheCount = cfg.oldAreaBlockCacheCount;
}

void CityAreaBlockManager::InitialAreaBlockData() {
    Data->ClearAreas();
    Data->InitialAreaBlockData();
    if (!Data->IsEndless) Data->FinishAreaBlockLastBuild();
}

// ---- in the scene

void CityAreaBlockManager::GenInitialAreaBlockEntity() {
    AudioManager::Instance().PlayBGM(AudioManager::Instance().BGMConfig->CityId);
    ClearAllEntity();
    if (!CurrentCity()) return;
    auto& blocks = Data->AreaBlocks;
    // An endless city has its last block in the record alone: of 3 blocks, 0 and 1 are built, and
    // 2 waits for GenNextAreaBlockEntity.
    int count = static_cast<int>(blocks.size()), built = count - Data->IsEndless;
    // Blocks already dropped get null entries, so that an index means the same block here and in
    // the record. With CacheIndex 2 and 4 to build, 0 and 1 stay null and building starts at 2.
    _areaBlockEntities.resize(std::clamp(Data->CacheIndex, 0, built));
    for (int i = static_cast<int>(_areaBlockEntities.size()); i < built; ++i) GenAreaBlockEntity(i, blocks[i]);
    // Waits until the blocks stand, so that cells built later can be found as neighbours too.
    for (auto& [block, grids] : AreaBlockEntityMap)
        for (auto& [pt, grid] : grids) grid->InitNearGrid();
    for (int i = 0; i < std::min(count, Data->InitialAreaBlockNum); ++i) BattleCtrl.LoadBattleCfg(blocks[i]);
    for (auto& [block, grids] : AreaBlockEntityMap)
        for (auto& [pt, grid] : grids) grid->OnInActive();

    // Without a current cell EnterCityGrid sends nothing to the server, and without active ones it
    // switches on each cell near the hero.
    curCityGrid = lastCityGrid = nullptr;
    activeCityGrids.clear();
    auto& here = HeroBlock();
    EnterCityGrid(here, GetCurGridPtHeroPosition(here));

    if (auto first = GetAreaBlockEntity(0))
        for (auto& grid : first->CityGrids)
            if (grid->copyValid) grid->GenCopyEntrance(blocks[0].gridVos->Find(grid->pt)->copy);
}

// The hero must be taken out before his block is destroyed, or he would go with it as its child.
void CityAreaBlockManager::ClearAllEntity() {
    auto hero = GameContext::hero;
    for (auto& entity : _areaBlockEntities) {
        if (!entity || !entity->gameObject()) continue;
        if (hero && hero->transform() && hero->transform()->IsChildOf(entity->transform())) { // a building carries him
            hero->transform()->SetParent(nullptr);
            hero->gameObject()->KeepAcrossScenes();
        }
        entity->gameObject()->Destroy();
    }
    _areaBlockEntities.clear();
    AreaBlockEntityMap.Clear();
    if (CityBossPlay) CityBossPlay->Dispose();
    CityBossPlay = nullptr;
    BattleCtrl.ClearBattle();
    validBuildOcclusions.clear();
}

void CityAreaBlockManager::ReactiveBlockEntities() {
    for (auto& entity : _areaBlockEntities)
        if (entity && entity->gameObject()) entity->gameObject()->SetActive(true);
}

Ref<AreaBlockObject> CityAreaBlockManager::GetAreaBlockEntity(int index) const {
    bool exists = index >= 0 && index < static_cast<int>(_areaBlockEntities.size());
    return exists ? _areaBlockEntities[index].get() : nullptr;
}

// A block that was taken down keeps an empty entry in the map, so either lookup may miss.
Ref<Build::ICityGrid> CityAreaBlockManager::GetCityGrid(const AreaBlockVo& block, Pt pt) {
    auto* grids = AreaBlockEntityMap.Find(block);
    auto* grid = grids ? grids->Find(pt) : nullptr;
    return grid ? grid->get() : nullptr;
}

void CityAreaBlockManager::SetCityEnvLight() {
    if (!Data || !Data->config) return;
    auto& setting = Data->config->CityLightingSetting;
    auto& surroundings = platform::scenes::Current().surroundings;
    surroundings.ambientColor = setting.ambientColor;
    surroundings.fog = setting.isOpenFog;
    if (setting.isOpenFog) {
        surroundings.fogColor = setting.fogColor;
        surroundings.fogStart = setting.startDis;
        surroundings.fogEnd = setting.endDis;
    }

    auto sun = platform::scenes::FindActive("Other_spotlight1");
    if (!sun) return;
    if (setting.directIntensity == 0) {
        sun->SetActive(false);
        if (GameContext::hero) GameContext::hero->ShowPlayerLight();
    } else if (auto light = sun->GetComponent<platform::Light>()) {
        light->color = setting.directColor;
        light->intensity = setting.directIntensity;
    }
}

// ---- the hero walks

const AreaBlockVo& CityAreaBlockManager::HeroBlock() const {
    // A block is a square around its middle, so the larger of the two offsets decides. Blocks
    // without an entry in the map are passed over. The fallback needs at least one block in the
    // record.
    float half = static_cast<float>(Data->CellCount()) * CityVo::CellSize / 2;
    for (auto& block : Data->AreaBlocks) {
        if (!GameContext::hero || !AreaBlockEntityMap.Find(block)) continue;
        auto offset = GameContext::hero->transform()->position() - BlockCenter(block);
        if (std::max(std::abs(offset.x), std::abs(offset.z)) < half) return block;
    }
    return Data->AreaBlocks[0];
}

Pt CityAreaBlockManager::GetCurGridPtHeroPosition(const AreaBlockVo& block) {
    auto* grids = AreaBlockEntityMap.Find(block);
    if (auto hero = GameContext::hero; hero && grids) {
        for (auto& [pt, grid] : *grids) {
            auto offset = hero->transform()->position() - grid->transform()->position();
            // An object stands at the middle of its footprint, so a building of 2 by 2 cells
            // reaches one whole cell to each side. On a shared edge the first in the map wins.
            constexpr float Half = CityVo::CellSize / 2;
            if (std::abs(offset.x) <= static_cast<float>(grid->config->width) * Half &&
                std::abs(offset.z) <= static_cast<float>(grid->config->hight) * Half)
                return pt;
        }
    }
    return {Data->BuildCellSize, Data->BuildCellSize};
}

// Cells near both the old and the new cell are left untouched. The others are switched off first,
// then the newcomers on, and OnEnter runs once the surroundings are active.
bool CityAreaBlockManager::EnterCityGrid(const AreaBlockVo& block, Pt pt) {
    auto next = GetCityGrid(block, pt);
    if (!next || next == curCityGrid) return false;
    // Of his arrival the server knows, or it will learn with the whole new city.
    if (curCityGrid && !GameContext::game->config.testMode && GameContext::hero)
        CityCtrl::Instance().TosEnterNextGrid(GameContext::hero->transform()->position(), block.id);
    utils::Debugger::Log("玩家进入{0}区域的[{1},{2}]格子", block.id, pt.x, pt.y);

    if (curCityGrid) {
        preCityGrid = curCityGrid->pt;
        curCityGrid->OnExit();
    }
    lastCityGrid = curCityGrid;
    curCityGrid = next;
    auto isIn = [](auto& list, auto& grid) { return std::ranges::find(list, grid) != list.end(); };
    for (auto& grid : activeCityGrids)
        if (grid && !isIn(next->nearGrids, grid)) grid->OnInActive();
    for (auto& grid : next->nearGrids)
        if (!isIn(activeCityGrids, grid)) grid->OnActive();
    activeCityGrids = next->nearGrids;
    next->OnEnter();
    if (auto map = UI::Panel<MiniMap>()) map->UpdateCityMap(*Data);
    if (lastCityGrid && lastCityGrid->areaBlock != block) CityHelper::ShowWorldProgress(true); // or no longer
    return true;
}

void CityAreaBlockManager::LeaveBlock(int index) {
    // Going back doesn't lower it: leaving block 2 makes it 3, and leaving block 0 later keeps it
    // at 3.
    Data->HeroIndex = std::max(Data->HeroIndex, index + 1);
    Data->position = GameContext::hero->transform()->position();
    if (Data->IsEndless) GenNextAreaBlockEntity();
}

void CityAreaBlockManager::DoUpdate() {
    BattleCtrl.OnUpdate();
    if (CityBossPlay) CityBossPlay->OnUpdate();
    CheckBuildOcclusion();
}

// The ray starts one unit above the hero's position and ends at the camera, so buildings behind
// the camera stay as they are.
void CityAreaBlockManager::CheckBuildOcclusion() {
    auto camera = platform::Camera::Main();
    if (!camera || !GameContext::hero) return;
    auto eye = GameContext::hero->transform()->position() + platform::Up;
    auto way = camera->transform()->position() - eye;
    // Last frame's list is kept to find the buildings that no longer hide him. They get their
    // normal state back, unless they were destroyed meanwhile.
    auto before = std::exchange(validBuildOcclusions, {});
    for (auto& hit :
         platform::physics::RaycastAll(eye, way, glm::length(way), {.layers = 1u << GameLayer::Build, .atStart = true}))
        if (auto found = hit.collider->gameObject()->GetComponent<Build::BuildOcclusion>())
            validBuildOcclusions.push_back(found);

    for (auto& building : before)
        if (building && !std::ranges::count(validBuildOcclusions, building))
            for (auto& part : building->renders) part.SetNormalState();
    for (auto& building : validBuildOcclusions)
        for (auto& part : building->renders)
            if (!part.IsInOccList) part.SetOccState();
}

} // namespace Tessar::OpenCity
