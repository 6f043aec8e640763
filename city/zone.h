#pragma once

#include <vector>

#include "city/pt.h"

namespace Tessar::OpenCity {

// A rectangle of cells, both corners included.
struct Zone {
    Pt ptMin, ptMax;

    int width() const { return ptMax.x - ptMin.x + 1; }
    int height() const { return ptMax.y - ptMin.y + 1; }
    bool operator==(const Zone&) const = default;

    bool Intersect(Pt min, Pt max) const;
    Zone GetIntersectZone(const Zone& zone) const; // the cell (0, 0) when they don't meet
    // Adds what is left outside of the given rectangle: up to four strips, as long as they can be, so they overlap.
    void Split(Pt min, Pt max, std::vector<Zone>& output) const;
};

} // namespace Tessar::OpenCity
