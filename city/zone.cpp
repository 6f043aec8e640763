/*
 * Tests, intersects and cuts rectangles of grid cells whose corners both belong to them.
 */
#include "city/zone.h"

#include <algorithm>

namespace Tessar::OpenCity {

bool Zone::Intersect(Pt min, Pt max) const {
    return min.x <= ptMax.x && min.y <= ptMax.y && max.x >= ptMin.x && max.y >= ptMin.y;
}

Zone Zone::GetIntersectZone(const Zone& zone) const {
    if (!Intersect(zone.ptMin, zone.ptMax)) return {};
    return {{std::max(ptMin.x, zone.ptMin.x), std::max(ptMin.y, zone.ptMin.y)},
            {std::min(ptMax.x, zone.ptMax.x), std::min(ptMax.y, zone.ptMax.y)}};
}

// Expects a rectangle that meets the zone, as nothing is clamped. Cutting (1, 1)-(2, 2) out of (0,
// 0)-(4, 4) gives columns 0 and 3-4 and rows 0 and 3-4; cell (0, 0) is in two of them.
void Zone::Split(Pt min, Pt max, std::vector<Zone>& output) const {
    if (min.x > ptMin.x) output.push_back({ptMin, {min.x - 1, ptMax.y}});
    if (max.x < ptMax.x) output.push_back({{max.x + 1, ptMin.y}, ptMax});
    if (min.y > ptMin.y) output.push_back({ptMin, {ptMax.x, min.y - 1}});
    if (max.y < ptMax.y) output.push_back({{ptMin.x, max.y + 1}, ptMax});
}

} // namespace Tessar::OpenCity
