#include <algorithm>
#include <climits>
#include <cstdlib>
#include <set>

#include "server/answers.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr int BossCopy = 11, HighestStep = 100;

bool IsBeaten(const GridPoT& grid) {
    if (grid.type == GridTypePo::Boss) return grid.bossId < 1;
    return grid.copyData && grid.copyData->copyId == BossCopy && grid.copyData->complete;
}

bool HasBoss(const GridPoT& grid) {
    return grid.type == GridTypePo::Boss || (grid.copyData && grid.copyData->copyId == BossCopy);
}

AreaPoT* FindArea(CityPoT& city, int id) {
    auto found = std::ranges::find_if(city.areas, [=](auto& area) { return area->id == id; });
    return found == city.areas.end() ? nullptr : found->get();
}

GridPoT* FindGrid(AreaPoT& area, const PtPo& pt) {
    auto found = std::ranges::find_if(area.grids, [&](auto& grid) { return grid->pt && *grid->pt == pt; });
    return found == area.grids.end() ? nullptr : found->get();
}

// Nobody could reach a way that opens inside a house. Where all is built over, it is the cell itself.
GridPoT* OpenGridNear(AreaPoT& area, const PtPo& pt) {
    auto away = [&](auto& grid) {
        bool isOpen = grid->pt && (grid->type == GridTypePo::Road || grid->type == GridTypePo::Boss);
        return isOpen ? std::abs(grid->pt->x() - pt.x()) + std::abs(grid->pt->y() - pt.y()) : INT_MAX;
    };
    auto nearest = std::ranges::min_element(area.grids, {}, away);
    return away(*nearest) < INT_MAX ? nearest->get() : FindGrid(area, pt);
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

    // With the last boss of a block the way to its final boss opens, by the cell that was cleared last.
    bool allBeaten = std::ranges::all_of(area->grids, [](auto& grid) { return !HasBoss(*grid) || IsBeaten(*grid); });
    bool isOpen = std::ranges::any_of(area->grids, [](auto& grid) { return grid->bossId == -1; });
    if (area->finalBossId > 0 && allBeaten && !isOpen) {
        auto* place = OpenGridNear(*area, tos.gridPts.back());
        toc.finalBossPt = std::make_unique<PtPo>(*place->pt);
        place->bossId = -1;
    }

    toc.areaId = tos.areaId;
    toc.gridPts = tos.gridPts;
    for (auto& grid : area->grids)
        if (changed.contains(grid.get())) toc.grids.push_back(Copy(grid));
    for (auto& block : city->areas)
        toc.progress +=
            static_cast<int>(std::ranges::count_if(block->grids, [](auto& grid) { return IsBeaten(*grid); }));
    city->worldProgress = toc.progress;
    return toc;
}

CompleteCityStepTocT Answer(Player& player, const CompleteCityStepTosT&) {
    CompleteCityStepTocT toc;
    auto& city = player.Game().city;
    if (!city) return Refuse(toc, CompleteCityStepResultPo::Invalid);
    toc.maxCompleteStep = city->maxCompleteStep = std::max(city->maxCompleteStep, city->worldStep);
    return toc;
}

} // namespace Tessar::Server
