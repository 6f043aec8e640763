#include <algorithm>
#include <set>

#include "city/city_helper.h"
#include "city/city_vo.h"
#include "foundation/game_const.h"
#include "server/answers.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr int HighestStep = 100;

// As much of a block as the game's own rules about bosses look at.
OpenCity::AreaBlockVo BossesOf(const AreaPoT& area) {
    OpenCity::AreaBlockVo block;
    block.finalBossId = area.finalBossId;
    for (auto& cell : area.grids) {
        if (!cell->pt) continue;
        OpenCity::GridVo grid;
        grid.type = static_cast<SpAreaType>(cell->type);
        grid.bossId = cell->bossId;
        if (cell->copyData) {
            grid.copy.id = cell->copyData->copyId;
            grid.copy.complete = cell->copyData->complete;
        }
        block.gridVos->Set({cell->pt->x(), cell->pt->y()}, grid);
    }
    return block;
}

AreaPoT* FindArea(CityPoT& city, int id) {
    auto found = std::ranges::find_if(city.areas, [=](auto& area) { return area->id == id; });
    return found == city.areas.end() ? nullptr : found->get();
}

GridPoT* FindGrid(AreaPoT& area, const PtPo& pt) {
    auto found = std::ranges::find_if(area.grids, [&](auto& grid) { return grid->pt && *grid->pt == pt; });
    return found == area.grids.end() ? nullptr : found->get();
}

void Clear(GridPoT& grid) {
    if (grid.type == GridTypePo::Road) grid.battleComplete = true;
    if (grid.type == GridTypePo::Copy && grid.copyData) grid.copyData->complete = true;
    if (grid.type == GridTypePo::Boss) grid.bossId = 0;
}

} // namespace

UpdateCityTocT Answer(Player& player, const UpdateCityTosT& tos) {
    UpdateCityTocT toc;
    if (!tos.city) return Refuse(toc, UpdateCityResultPo::Invalid);
    auto city = Copy(tos.city);
    if (auto& old = player.Game().city) city->maxCompleteStep = std::max(city->maxCompleteStep, old->maxCompleteStep);
    toc.lastCreateTime = player.Now();
    if (city->worldStep >= 1 && city->worldStep <= HighestStep) {
        auto& times = city->lastCreateTimes;
        times.resize(std::max<size_t>(times.size(), city->worldStep));
        times[city->worldStep - 1] = player.Now();
    }
    player.Game().city = std::move(city);
    return toc;
}

EnterNextGridTocT Answer(Player& player, const EnterNextGridTosT& tos) {
    EnterNextGridTocT toc;
    auto& city = player.Game().city;
    if (!city) return Refuse(toc, EnterNextGridResultPo::NoData);
    auto* area = FindArea(*city, tos.curAreaId);
    if (!area || !tos.playerPos) return Refuse(toc, EnterNextGridResultPo::Invalid);
    city->playerPos = Copy(tos.playerPos);
    city->curAreaId = static_cast<int>(
        std::ranges::find_if(city->areas, [=](auto& other) { return other.get() == area; }) - city->areas.begin());
    return toc;
}

CompleteGridTocT Answer(Player& player, const CompleteGridTosT& tos) {
    CompleteGridTocT toc;
    auto& city = player.Game().city;
    if (!city) return Refuse(toc, CompleteGridResultPo::NoData);
    auto* area = FindArea(*city, tos.areaId);
    if (!area) return Refuse(toc, CompleteGridResultPo::NoArea);
    if (tos.gridPts.empty() || !std::ranges::all_of(tos.gridPts, [&](auto& pt) { return FindGrid(*area, pt); }))
        return Refuse(toc, CompleteGridResultPo::NoGrid);

    std::set<GridPoT*> changed;
    auto clear = [&](const PtPo& pt) {
        if (auto* grid = FindGrid(*area, pt)) {
            Clear(*grid);
            changed.insert(grid);
        }
    };
    for (auto& pt : tos.gridPts) {
        clear(pt);
        for (auto& battle : area->battles) // a leader stands for its whole group
            if (battle->pt && *battle->pt == pt) {
                battle->complete = true;
                std::ranges::for_each(battle->rangePtList, clear);
            }
    }

    auto& last = tos.gridPts.back();
    if (auto way = OpenCity::CityUtil::WayToFinalBoss(BossesOf(*area), {last.x(), last.y()})) {
        toc.finalBossPt = std::make_unique<PtPo>(way->x, way->y);
        FindGrid(*area, *toc.finalBossPt)->bossId = GameConst::CityFinalBossFlag;
    }

    toc.areaId = tos.areaId;
    toc.gridPts = tos.gridPts;
    for (auto& grid : area->grids)
        if (changed.contains(grid.get())) toc.grids.push_back(Copy(grid));
    for (auto& block : city->areas) {
        auto bosses = BossesOf(*block);
        for (auto& [pt, grid] : *bosses.gridVos) toc.progress += OpenCity::CityUtil::IsBossBeaten(grid);
    }
    city->worldProgress = toc.progress;
    return toc;
}

CompleteCityStepTocT Answer(Player& player, const CompleteCityStepTosT&) {
    CompleteCityStepTocT toc;
    auto& city = player.Game().city;
    if (!city) return Refuse(toc, CompleteCityStepResultPo::Invalid);
    toc.maxCompleteStep = city->maxCompleteStep = std::max(city->maxCompleteStep, city->worldStep);
    city->areas.clear(); // a won city is over: nobody comes back to it
    city->curAreaId = 0;
    return toc;
}

} // namespace Tessar::Server
