#include "platform/physics/grid.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/physics/world.h"
#include "platform/scene/layers.h"

namespace platform::physics::grid {
namespace {

constexpr float CellSize = 4;
constexpr int Side = 64;      // the grid repeats itself after so many cells
constexpr int MostCells = 16; // along a side; larger colliders are tested by everybody

struct Entry {
    Bounds bounds; // a copy, as most tests end with it
    int slot;
};
using Entries = std::vector<Entry>;

struct Cell {
    Entries solids, triggers;             // still ones
    Entries movingSolids, movingTriggers; // of this step
};

std::array<Cell, Side * Side> cells;
Cell everywhere; // the large ones
std::vector<int> movers;
std::vector<Cell*> used; // by movers in this step
std::vector<Pair> pairs;

Item& At(int slot) { return items[static_cast<size_t>(slot)]; }
Cell& CellAt(int x, int z) { return cells[static_cast<size_t>((x & (Side - 1)) + (z & (Side - 1)) * Side)]; }

// Whoever is beyond all places is in the last cell: a loop over cells must be able to end.
int CellOf(float coordinate) {
    constexpr int Last = 1 << 24;
    return std::clamp(ToInt(std::floor(coordinate / CellSize)), -Last, Last);
}

bool IsLarge(const Cells& at) { return int64_t{at.x1} - at.x0 >= MostCells || int64_t{at.z1} - at.z0 >= MostCells; }

template <class F> void ForEachCell(const Cells& at, F&& visit) {
    if (IsLarge(at)) return visit(everywhere);
    for (int z = at.z0; z <= at.z1; ++z)
        for (int x = at.x0; x <= at.x1; ++x) visit(CellAt(x, z));
}

void Erase(Entries& entries, int slot) {
    auto found = std::ranges::find(entries, slot, &Entry::slot);
    if (found == entries.end()) return;
    *found = entries.back();
    entries.pop_back();
}

// A collider is of use here only when something on a moving layer can touch it.
bool CanBeTouched(const Item& item) { return item.touches & layers::GetRules().moving; }

void Test(int slot, const Item& item, int otherSlot) {
    auto& other = At(otherSlot);
    if (!layers::Has(item.touches, other.layer) || !Overlap(item.shape, other.shape)) return;
    if (item.activation < other.activation) pairs.push_back({item.activation, other.activation, slot, otherSlot});
    else pairs.push_back({other.activation, item.activation, otherSlot, slot});
}

// `counts` says whether this is the one cell in which the pair counts, as both may reach into several.
template <class F> void TestAll(int slot, const Item& item, const Entries& others, F&& counts) {
    for (auto& other : others)
        if (item.bounds.Meet(other.bounds) && counts(At(other.slot))) Test(slot, item, other.slot);
}

// Solids meet triggers, and triggers that move meet each other.
template <class F> void TestCell(int slot, const Item& item, const Cell& cell, F&& counts) {
    if (item.trigger) {
        TestAll(slot, item, cell.solids, counts);
        TestAll(slot, item, cell.movingSolids, counts);
    } else {
        TestAll(slot, item, cell.triggers, counts);
    }
    TestAll(slot, item, cell.movingTriggers, counts);
}

void TestEverything(int slot, const Item& item) {
    for (int other = 0; other < static_cast<int>(items.size()); ++other) {
        auto& theirs = At(other);
        if (theirs.listed == Item::Nowhere || other == slot) continue;
        if (theirs.listed == Item::Moving && IsLarge(theirs.cells) && other < slot) continue; // it has tested this one
        bool meet = item.trigger ? !theirs.trigger || theirs.moves : theirs.trigger;
        if (meet && item.bounds.Meet(theirs.bounds)) Test(slot, item, other);
    }
}

} // namespace

void Place(int slot) {
    auto& item = At(slot);
    auto& box = item.bounds;
    Cells at{CellOf(box.min.x), CellOf(box.min.z), CellOf(box.max.x), CellOf(box.max.z)};
    if (item.listed == Item::Moving && item.moves && CanBeTouched(item)) {
        item.cells = at;
        return;
    }
    Remove(slot);
    item.cells = at;
    if (!CanBeTouched(item)) return;
    item.listed = item.moves ? Item::Moving : Item::Still;
    if (item.moves) movers.push_back(slot);
    else ForEachCell(at, [&](Cell& cell) { (item.trigger ? cell.triggers : cell.solids).push_back({box, slot}); });
}

void Remove(int slot) {
    auto& item = At(slot);
    if (item.listed == Item::Moving) {
        std::erase(movers, slot);
    } else if (item.listed == Item::Still) {
        ForEachCell(item.cells, [&](Cell& cell) {
            Erase(cell.triggers, slot);
            Erase(cell.solids, slot);
        });
    }
    item.listed = Item::Nowhere;
}

const std::vector<Pair>& FindPairs() {
    pairs.clear();
    for (int slot : movers) {
        auto& item = At(slot);
        if (IsLarge(item.cells)) {
            TestEverything(slot, item);
            continue;
        }
        TestCell(slot, item, everywhere, [](auto&) { return true; });
        for (int z = item.cells.z0; z <= item.cells.z1; ++z)
            for (int x = item.cells.x0; x <= item.cells.x1; ++x) {
                auto& cell = CellAt(x, z);
                TestCell(slot, item, cell, [&](const Item& other) {
                    return x == std::max(item.cells.x0, other.cells.x0) && z == std::max(item.cells.z0, other.cells.z0);
                });
                if (cell.movingSolids.empty() && cell.movingTriggers.empty()) used.push_back(&cell);
                (item.trigger ? cell.movingTriggers : cell.movingSolids).push_back({item.bounds, slot});
            }
    }
    for (auto* cell : used) {
        cell->movingSolids.clear();
        cell->movingTriggers.clear();
    }
    used.clear();
    std::ranges::sort(pairs);
    return pairs;
}

void Reset() {
    for (auto& cell : cells) cell = {};
    everywhere = {};
    movers.clear();
    pairs.clear();
}

} // namespace platform::physics::grid
