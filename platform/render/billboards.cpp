/*
 * Gathers a frame's billboards into one list for each way of blending, cut into runs of one layer.
 * The lists grow until Clear is called.
 */
#include "platform/render/billboards.h"

#include <array>

#include "platform/render/render.h"

namespace platform::billboards {
namespace {
std::array<List, 2> lists;
}

void Draw(std::span<const Billboard> list, Picture picture, Blend blend, Facing facing, int layer) {
    if (!Active() || list.empty()) return;
    auto& [items, runs] = lists[static_cast<size_t>(blend)];
    // A run must be unbroken: calls on layers 0, 0, 1, 0 make three runs, not two.
    if (runs.empty() || runs.back().layer != layer) runs.push_back({static_cast<int>(items.size()), 0, layer});
    runs.back().count += static_cast<int>(list.size());
    for (auto& billboard : list) items.push_back({billboard, picture, facing});
}

bool Active() { return render::Active(); }

const List& Drawn(Blend blend) { return lists[static_cast<size_t>(blend)]; }

// Keeps the memory for the next frame, unlike Reset.
void Clear() {
    for (auto& list : lists) {
        list.items.clear();
        list.runs.clear();
    }
}

void Reset() { lists = {}; }

} // namespace platform::billboards
