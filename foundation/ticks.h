#pragma once

#include <cmath>

namespace Tessar {

// For whatever happens again and again: how many whole intervals `timer` has passed. The rest of it counts towards the
// next one, so that long frames lose nothing. Without an interval each call is one.
inline int TakeTicks(float& timer, float interval) {
    constexpr float Rounding = 1e-4f; // frames that add up to just less must not cost a tick
    if (interval <= Rounding) {
        timer = 0;
        return 1;
    }
    float ticks = std::floor((timer + Rounding) / interval);
    timer -= ticks * interval;
    return static_cast<int>(ticks);
}

} // namespace Tessar
