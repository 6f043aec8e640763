#pragma once

#include <algorithm>
#include <cstdint>

namespace Tessar {

// A price after two discounts, in percent; exact, and then rounded up.
inline int64_t Discounted(int price, int first, int second) {
    auto left = [](int percent) { return int64_t(100) - std::clamp(percent, 0, 100); };
    return (price * left(first) * left(second) + 9999) / 10000;
}

} // namespace Tessar
