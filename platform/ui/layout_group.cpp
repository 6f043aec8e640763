/*
 * Lays out the active children of an object as a grid, a row or a column. Arrange does what all
 * three share: it gathers the children, has Place compute their rectangles, fits the object's own
 * size if asked to, and then shifts the rectangles and hands them out. Place must add exactly one
 * rectangle for each child, in the same order, as Arrange pairs them by index.
 */
#include "platform/ui/layout_group.h"

#include <algorithm>

#include "platform/scene/object.h"
#include "platform/ui/fit_text.h"

namespace platform {

void LayoutGroup::Arrange() {
    std::vector<RectTransform*> children;
    for (auto* child : transform()->Children())
        if (child->rect() && child->gameObject()->activeSelf()) children.push_back(child->rect());
    // Comes before Place, which may read the children's sizes: a row would otherwise use a text's
    // old width.
    for (auto* child : children)
        for (auto* part : child->gameObject()->Components())
            if (auto* text = dynamic_cast<FitText*>(part)) text->Fit();
    auto own = rectTransform();
    Vector2 edges{padding.x + padding.z, padding.y + padding.w};
    auto room = own->size() - edges;
    std::vector<Rect> places;
    auto taken = Place(children, room, places);
    if (fit) {
        // Only the direction in which the object isn't stretched can follow what it holds.
        auto size = own->size();
        if (own->anchorMin.x == own->anchorMax.x) size.x = taken.x + edges.x;
        if (own->anchorMin.y == own->anchorMax.y) size.y = taken.y + edges.y;
        if (size != own->size()) own->SetSize(size);
        room = size - edges;
    }
    // Not below 0: children that need more than the room start at the padding and reach over the
    // far edges.
    auto shift = centered ? glm::max((room - taken) * 0.5f, Vector2(0)) : Vector2(0);
    for (size_t i = 0; i < children.size(); ++i) {
        auto& at = places[i];
        at.x += padding.x + shift.x;
        at.y += padding.y + shift.y;
        children[i]->SetRect(at);
    }
}

Vector2 GridLayout::Place(std::vector<RectTransform*>& children, Vector2 room, std::vector<Rect>& places) const {
    auto count = static_cast<int>(children.size());
    // The last cell needs no gap after it, so one is added to the room: 320 with cells of 100 and
    // gaps of 10 gives 330 / 110 = 3. The 0.01 keeps a rounding error from making that 2.
    int across =
        columns > 0 ? columns : std::max(ToInt((room.x + spacing.x + 0.01f) / std::max(cell.x + spacing.x, 1.0f)), 1);
    for (int i = 0; i < count; ++i) {
        auto column = static_cast<float>(i % across), row = static_cast<float>(i / across);
        places.push_back({column * (cell.x + spacing.x), row * (cell.y + spacing.y), cell.x, cell.y});
    }
    if (count == 0) return {};
    // Rounded up: 7 children, 3 across, need 3 rows.
    int rows = (count + across - 1) / across;
    auto length = [](int n, float size, float gap) { return static_cast<float>(n) * (size + gap) - gap; };
    return {length(std::min(count, across), cell.x, spacing.x), length(rows, cell.y, spacing.y)};
}

namespace {
// A row along one axis: 0 across, 1 down.
Vector2 PlaceInRow(const std::vector<RectTransform*>& children, Vector2 room, Vector2 spacing, bool stretch,
                   bool centered, int axis, std::vector<Rect>& places) {
    Vector2 taken{0};
    for (auto* child : children) {
        auto size = child->size();
        if (stretch) size[1 - axis] = room[1 - axis];
        Vector2 at{0};
        at[axis] = taken[axis] + (places.empty() ? 0 : spacing[axis]);
        places.push_back({at.x, at.y, size.x, size.y});
        taken[axis] = at[axis] + size[axis];
        taken[1 - axis] = std::max(taken[1 - axis], size[1 - axis]);
    }
    // Waits for the loop above, as only then the largest child across the row is known.
    for (auto& at : places)
        if (centered && axis == 0) at.y = (taken.y - at.height) / 2;
        else if (centered) at.x = (taken.x - at.width) / 2;
    return taken;
}
} // namespace

Vector2 HorizontalLayout::Place(std::vector<RectTransform*>& children, Vector2 room, std::vector<Rect>& places) const {
    return PlaceInRow(children, room, spacing, stretch, centered, 0, places);
}
Vector2 VerticalLayout::Place(std::vector<RectTransform*>& children, Vector2 room, std::vector<Rect>& places) const {
    return PlaceInRow(children, room, spacing, stretch, centered, 1, places);
}

} // namespace platform

RECORD(platform::LayoutGroup)
RECORD(platform::GridLayout)
RECORD(platform::HorizontalLayout)
RECORD(platform::VerticalLayout)
