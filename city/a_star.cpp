/*
 * Finds a way between two cells of a grid by A*, moving only from side to side at a cost of one
 * per step. InitAStarMap makes the cells, SetGridType marks obstacles, FindPath searches and
 * GeneratePath follows the parents back into AStarPath. A search leaves its marks in the cells, so
 * InitAStarMap has to come before each new one.
 */
#include "city/a_star.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

#include "foundation/debugger.h"

namespace Tessar::OpenCity {

void AStar::InitAStarMap(int xSize, int ySize) {
    xSize_ = xSize;
    ySize_ = ySize;
    grids_.assign(static_cast<size_t>(xSize) * ySize, {});
    for (int x = 0; x < xSize; ++x)
        for (int y = 0; y < ySize; ++y) At({x, y})->pt = {x, y};
    AStarPath.clear();
}

AStarGrid* AStar::At(Pt pt) {
    if (pt.x < 0 || pt.y < 0 || pt.x >= xSize_ || pt.y >= ySize_) return nullptr;
    // Cells lie column by column: with ySize 4, cell (2, 1) is at 2 * 4 + 1 = 9.
    return &grids_[static_cast<size_t>(pt.x) * ySize_ + pt.y];
}

void AStar::SetGridType(int x, int y, GridType type) {
    if (auto* grid = At({x, y})) grid->GridType = type;
}

bool AStar::FindPath(Pt start, Pt end) {
    auto *startGrid = At(start), *endGrid = At(end);
    if (!startGrid || !endGrid) {
        utils::Debugger::LogError("起点或终点不存在");
        return false;
    }
    std::vector<AStarGrid*> open{startGrid};
    startGrid->seen = true;
    while (!open.empty()) {
        // Least f first; between equals, the one with less left to go.
        auto next = std::ranges::min_element(open, {}, [](auto* grid) { return std::tuple(grid->f, grid->h); });
        auto* current = *next;
        open.erase(next);
        if (current == endGrid) {
            GeneratePath(startGrid, endGrid);
            return true;
        }
        for (Pt step : {Pt{-1, 0}, Pt{1, 0}, Pt{0, 1}, Pt{0, -1}}) {
            auto* grid = At(current->pt + step);
            if (!grid || grid->seen || grid->GridType == GridType::Obstacle) continue;
            grid->seen = true;
            grid->g = current->g + 1;
            grid->h = static_cast<float>(std::abs(end.x - grid->pt.x) + std::abs(end.y - grid->pt.y));
            grid->f = grid->g + grid->h;
            grid->parentGrid = current;
            open.push_back(grid);
        }
    }
    return false;
}

void AStar::GeneratePath(const AStarGrid* start, const AStarGrid* end) {
    // From (0, 0) to (2, 0) on open ground this gives (2, 0), (1, 0); when both ends are one cell,
    // just that cell.
    AStarPath = {end->pt};
    for (auto* grid = end->parentGrid; grid && grid != start; grid = grid->parentGrid) AStarPath.push_back(grid->pt);
}

} // namespace Tessar::OpenCity
