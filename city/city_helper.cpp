/*
 * Answers questions about a city from its cell data and shows the progress on the screen. HasBoss
 * and IsBossBeaten define what counts as a boss, and the counts, the way to the final boss and the
 * progress display all build on them. Progress is taken from the first block alone. The path
 * functions turn a table's template into a prefab path for the current city's style.
 */
#include "city/city_helper.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <fmt/core.h>

#include "app/data/city_tables.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "foundation/game_const.h"
#include "platform/physics/collider.h"
#include "platform/scene/object.h"
#include "ui/mini_map.h"
#include "ui/ui.h"
#include "ui/ui_main.h"

namespace Tessar::OpenCity {

bool CityUtil::HasBoss(const GridVo& grid) {
    // The type of the cell decides, not bossId, so a beaten boss still counts in the total and the
    // progress doesn't shift.
    return grid.type == SpAreaType::Boss ||
           (grid.type == SpAreaType::Copy && grid.copy.id == GameConst::CityCopyBossId);
}

bool CityUtil::IsBossBeaten(const GridVo& grid) {
    return HasBoss(grid) && (grid.type == SpAreaType::Boss ? grid.bossId < 1 : grid.copy.complete);
}

int CityUtil::GetBossCount(const AreaBlockVo& block) {
    return static_cast<int>(std::ranges::count_if(*block.gridVos, [](auto& entry) { return HasBoss(entry.second); }));
}

// The cell `won` must be marked as beaten before the call, or it counts as a living boss and the
// answer is nothing. Distance is counted in steps along x and y. A won boss cell has distance 0
// and is chosen itself; for a dungeon at (2,3), a road at (2,4) with distance 1 beats one at (4,3)
// with distance 2. On a tie the first in map order stays.
std::optional<Pt> CityUtil::WayToFinalBoss(const AreaBlockVo& block, Pt won) {
    if (block.finalBossId < 1) return {};
    // Nobody could reach a way that opens inside a house. Where all is built over, it is the cell itself.
    Pt nearest = won;
    int least = INT_MAX;
    for (auto& [pt, grid] : *block.gridVos) {
        if (grid.bossId == GameConst::CityFinalBossFlag || (HasBoss(grid) && !IsBossBeaten(grid))) return {};
        int distance = std::abs(pt.x - won.x) + std::abs(pt.y - won.y);
        if ((grid.type != SpAreaType::Road && grid.type != SpAreaType::Boss) || distance >= least) continue;
        nearest = pt;
        least = distance;
    }
    return nearest;
}

std::string CityHelper::PrefabPath(const CityBuildCo& build, Pt pt) {
    // The look depends on the cell alone, so a cell gets the same one each time. With 4 looks,
    // cell (1,2) gives 3 + 4 = 7, 7 % 4 = 3, and so look 4. The absolute values keep the remainder
    // from going negative, and max avoids a division by 0 when the table gives no looks.
    return PathInStyle(build.prefabPath, (3 * std::abs(pt.x) + 2 * std::abs(pt.y)) % std::max(build.looks, 1) + 1);
}

std::string CityHelper::PathInStyle(const std::string& path, int number) {
    auto& city = CityAreaBlockManager::Instance().Data;
    auto style = city ? city->CityStyle : CityStyle::Habitation;
    auto name = platform::ValueName(EnumNamesOf(style), static_cast<int>(style));
    // The template is only known at run time, hence vformat; make_format_args needs named
    // variables, not temporaries.
    return fmt::vformat(path, fmt::make_format_args(name, number));
}

float CityHelper::GetWorldProgress() {
    auto city = CityAreaBlockManager::CurrentCity();
    if (!city || city->Progress <= 0) return 0;
    auto bosses = static_cast<float>(CityUtil::GetBossCount(city->AreaBlocks[0]));
    // Kills in later blocks also raise Progress, so the quotient can pass 1 and is cut off. With
    // no boss in the first block, any progress gives 1.
    return std::min(static_cast<float>(city->Progress) / bosses, 1.0f);
}

Direction CityHelper::GetReverseDirection(Direction direction) {
    switch (direction) {
    case Direction::Down: return Direction::Up;
    case Direction::Left: return Direction::Right;
    case Direction::Right: return Direction::Left;
    default: return Direction::Down;
    }
}

void CityHelper::ShowWorldProgress(bool show) {
    auto main = UI::Panel<UIMain>();
    if (!main) return;
    auto city = CityAreaBlockManager::CurrentCity();
    auto& scene = SceneMain::Instance();
    bool away = scene.SafeHouse || scene.BossScene; // an answer of the server may come there
    auto hide = [&] { main->ShowWorldProgress(false, 0, 0, 0, 0); };
    if (!show || away || !city) return hide();
    auto map = GameContext::curScene == SceneType::City ? UI::Panel<MiniMap>() : nullptr;
    // Before the check for later blocks, so the map is brought up to date there as well.
    if (map) map->UpdateCityMap(*city);
    auto here = CityAreaBlockManager::Instance().curCityGrid;
    if (here && here->areaBlock != city->AreaBlocks.front()) return hide(); // nothing is counted there

    // Bosses are counted where the map shows them; the server's count is of all blocks.
    int total = 0, done = 0, roadBattles = 0, bosses = 0;
    auto count = [&](bool won) {
        ++total;
        done += won;
    };
    auto& first = city->AreaBlocks.front();
    // Each road cell, each dungeon with an id and each boss cell is one task. With 10 roads, 4 of
    // them won, 2 dungeons, 1 done, and 2 bosses, 1 beaten, progress is 6 / 14, about 0.43. A
    // beaten dungeon boss is counted in both done and bosses.
    for (auto& [pt, grid] : *first.gridVos) {
        bosses += CityUtil::IsBossBeaten(grid);
        if (grid.type == SpAreaType::Road) {
            count(grid.battleComplete);
            roadBattles += grid.battleComplete;
        } else if (grid.type == SpAreaType::Copy && grid.copy.id >= 1) {
            count(grid.copy.complete);
        } else if (grid.type == SpAreaType::Boss) {
            count(grid.bossId < 1);
        }
    }
    float progress = total ? static_cast<float>(done) / static_cast<float>(total) : 0;
    main->ShowWorldProgress(true, progress, bosses, CityUtil::GetBossCount(first), roadBattles);
}

platform::Ref<platform::BoxCollider> CityHelper::AddBox(platform::Ref<platform::SceneObject> object,
                                                        platform::Vector3 center, platform::Vector3 size) {
    auto box = object->AddComponent<platform::BoxCollider>();
    box->SetCenter(center);
    box->SetSize(size);
    return box;
}

} // namespace Tessar::OpenCity
