#include "platform/render/billboards.h"

#include "platform/render/render.h"

namespace platform::billboards {
namespace {
Lists lists;
}

void Draw(std::span<const Billboard> list, Picture picture, Blend blend, Facing facing, int layer) {
    if (!Active() || list.empty()) return;
    lists.batches.push_back(
        {static_cast<int>(lists.items.size()), static_cast<int>(list.size()), picture, blend, facing, layer});
    lists.items.insert(lists.items.end(), list.begin(), list.end());
}

bool Active() { return render::Active(); }

const Lists& Drawn() { return lists; }

void Clear() {
    lists.items.clear();
    lists.batches.clear();
}

void Reset() { lists = {}; }

} // namespace platform::billboards
