/*
 * Collects the triangles of a frame in one vertex list and one index list, with batches that mark
 * stretches of indices drawn alike. Triangles fills them under the current scissor, and Clear
 * empties them.
 */
#include "platform/render/draw2d.h"

#include "platform/render/render.h"
#include "platform/window/window.h"

namespace platform::draw2d {
namespace {

Lists lists;
std::optional<Rect> scissor;

// Where the next triangles go: on the last batch, when they are drawn alike.
Batch& Open(const std::shared_ptr<Texture>& texture) {
    // Only the last batch is considered: joining an earlier one would change what covers what.
    if (lists.batches.empty() || lists.batches.back().texture != texture || lists.batches.back().scissor != scissor)
        lists.batches.push_back({texture, scissor, static_cast<int>(lists.indices.size()), 0});
    return lists.batches.back();
}

} // namespace

bool Active() { return render::Active(); }

Vector2 ScreenSize() { return window::Size(); }

void Triangles(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
               std::span<const uint16_t> indices) {
    if (!Active() || indices.empty()) return;
    auto first = static_cast<uint32_t>(lists.vertices.size());
    // Has to come before the indices are added, because a new batch starts at their present count.
    Open(texture).indexCount += static_cast<int>(indices.size());
    lists.vertices.insert(lists.vertices.end(), vertices.begin(), vertices.end());
    // Callers count from their own first vertex: with 4 vertices already there, 0, 1, 2 become 4,
    // 5, 6.
    for (auto index : indices) lists.indices.push_back(first + index);
}

const std::shared_ptr<Texture>& Behind() {
    // Never freed, so the reference stays good even while the program's statics are destroyed.
    static const auto& behind = *new auto(std::make_shared<Texture>(1, 1));
    return behind;
}

void SetScissor(const std::optional<Rect>& pixels) { scissor = pixels; }

const Lists& Drawn() { return lists; }

void Clear() {
    lists.vertices.clear();
    lists.indices.clear();
    lists.batches.clear();
    // A scissor left set would otherwise cut the next frame too.
    scissor = {};
}

void Reset() {
    lists = {};
    scissor = {};
}

} // namespace platform::draw2d
