#pragma once

#include <vector>

#include "city/pt.h"

namespace Tessar::OpenCity {

enum class GridType { Normal, Obstacle, Start, End };

struct AStarGrid {
    Pt pt;
    float f = 0, g = 0, h = 0; // whole way, way so far, least way that is left; all in cells
    OpenCity::GridType GridType = {};
    AStarGrid* parentGrid = nullptr; // where the way comes from
    bool seen = false;               // has been in the open list
};

// Finds ways over the cells of a block, from side to side.
class AStar {
public:
    std::vector<Pt> AStarPath; // from the end back to the cell after the start

    void InitAStarMap(int xSize, int ySize);
    void SetGridType(int x, int y, GridType type);
    bool FindPath(Pt start, Pt end);

private:
    AStarGrid* At(Pt pt); // null outside
    void GeneratePath(const AStarGrid* start, const AStarGrid* end);

    int xSize_ = 0, ySize_ = 0;
    std::vector<AStarGrid> grids_;
};

} // namespace Tessar::OpenCity
