/*
 * Keeps the city that the player's game sends and works out what completed cells change in it. An
 * update replaces the whole city, entering a cell records where the player stands, completing
 * cells clears them and counts the beaten bosses, and completing the step empties the map. All of
 * it lives in player.Game().city, so the other answers refuse until an update has stored one. The
 * rules about bosses come from CityUtil, which gets a reduced copy of each block from BossesOf.
 */
#include <algorithm>
#include <map>
#include <set>

#include "city/city_helper.h"
#include "city/city_vo.h"
#include "foundation/game_const.h"
#include "server/answers.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

// Creation times are kept for steps up to this one. It bounds the list, which grows to whatever
// step the player names.
constexpr int HighestStep = 100;

// As much of a block as the game's own rules about bosses look at.
OpenCity::AreaBlockVo BossesOf(const AreaPoT& area) {
    // This is a copy of the block as it is now. After cells have been cleared it has to be built
    // again, or the rules would still see the old bosses.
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

// Looks for the id, which is not the block's index in the list; null when no block has it.
AreaPoT* FindArea(CityPoT& city, int id) {
    auto found = std::ranges::find_if(city.areas, [=](auto& area) { return area->id == id; });
    return found == city.areas.end() ? nullptr : found->get();
}

// The cells of a block by their places; the first one counts where a place is named twice.
std::map<std::pair<int, int>, GridPoT*> IndexOf(const AreaPoT& area) {
    // The pointers lead into area.grids, which keeps owning the cells; the index must not outlive
    // them.
    std::map<std::pair<int, int>, GridPoT*> index;
    for (auto& grid : area.grids)
        if (grid->pt) index.try_emplace({grid->pt->x(), grid->pt->y()}, grid.get());
    return index;
}

std::pair<int, int> PlaceOf(const PtPo& pt) { return {pt.x(), pt.y()}; }

// Each of these kinds keeps its own sign of being done, and a boss cell shows it by losing its
// boss. Cells of other kinds stay as they are.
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
    // The best step survives an update: with 5 stored and 3 sent, 5 is kept.
    if (auto& old = player.Game().city) city->maxCompleteStep = std::max(city->maxCompleteStep, old->maxCompleteStep);
    toc.lastCreateTime = player.Now();
    if (city->worldStep >= 1 && city->worldStep <= HighestStep) {
        auto& times = city->lastCreateTimes;
        // Steps count from 1, so step 3 is written to slot 2 and needs a list of at least 3. The
        // list never shrinks here, which keeps the times of later steps.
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
    // Despite its name this stores the block's index. With blocks of ids 7, 9 and 12, entering 9
    // stores 1. The search always succeeds, as area comes from the same list.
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
    auto grids = IndexOf(*area);
    // All or nothing: one unknown place refuses the message before a cell is touched. The check
    // for an empty list also makes sure that there is a last place to take below.
    if (tos.gridPts.empty() || !std::ranges::all_of(tos.gridPts, [&](auto& pt) { return grids.contains(PlaceOf(pt)); }))
        return Refuse(toc, CompleteGridResultPo::NoGrid);

    std::set<std::pair<int, int>> named;
    for (auto& pt : tos.gridPts) named.insert(PlaceOf(pt));
    // A second set, because battles are matched against the named places only. A place that comes
    // in through one leader's range doesn't set off another group.
    auto cleared = named;
    for (auto& battle : area->battles) // a leader stands for its whole group
        if (battle->pt && named.contains(PlaceOf(*battle->pt))) {
            battle->complete = true;
            for (auto& pt : battle->rangePtList) cleared.insert(PlaceOf(pt));
        }
    std::set<GridPoT*> changed;
    // A battle's range may name places where the block has no cell; those are passed over.
    for (auto& place : cleared)
        if (auto found = grids.find(place); found != grids.end()) {
            Clear(*found->second);
            changed.insert(found->second);
        }

    auto& last = tos.gridPts.back();
    // Asked after the clearing, with the last named place as the starting point. If there is a
    // way, the cell it gives is marked as the final boss's.
    if (auto way = OpenCity::CityUtil::WayToFinalBoss(BossesOf(*area), {last.x(), last.y()})) {
        toc.finalBossPt = std::make_unique<PtPo>(way->x, way->y);
        grids.at({way->x, way->y})->bossId = GameConst::CityFinalBossFlag;
    }

    toc.areaId = tos.areaId;
    toc.gridPts = tos.gridPts;
    // Walks the block rather than the set of pointers, so the answer lists the cells in the
    // block's own order, each once.
    for (auto& grid : area->grids)
        if (changed.contains(grid.get())) toc.grids.push_back(Copy(grid));
    for (auto& block : city->areas) {
        auto bosses = BossesOf(*block);
        // Each beaten boss adds 1, over all blocks and not just this one: with 1 beaten in one
        // block and 2 in another, progress is 3. Counting anew each time keeps a repeated message
        // from adding to it.
        for (auto& [pt, grid] : *bosses.gridVos) toc.progress += OpenCity::CityUtil::IsBossBeaten(grid);
    }
    city->worldProgress = toc.progress;
    return toc;
}

CompleteCityStepTocT Answer(Player& player, const CompleteCityStepTosT&) {
    CompleteCityStepTocT toc;
    auto& city = player.Game().city;
    if (!city) return Refuse(toc, CompleteCityStepResultPo::Invalid);
    // Repeating step 4 with a best of 6 leaves 6.
    toc.maxCompleteStep = city->maxCompleteStep = std::max(city->maxCompleteStep, city->worldStep);
    city->areas.clear(); // a won city is over: nobody comes back to it
    city->curAreaId = 0;
    return toc;
}

} // namespace Tessar::Server
