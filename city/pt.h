#pragma once

#include <functional>
#include <string>

#include "platform/core/fields.h"

namespace Tessar::OpenCity {

// A cell of a block, or the place of a block in the city's chain.
struct Pt {
    int x = 0, y = 0;
    FIELDS(Pt, x, y)

    static const Pt Zero;

    bool operator==(const Pt&) const = default;
    Pt operator+(Pt other) const { return {x + other.x, y + other.y}; }
    Pt operator-(Pt other) const { return {x - other.x, y - other.y}; }
    std::string ToString() const { return std::to_string(x) + "," + std::to_string(y); }
};
inline const Pt Pt::Zero{};

} // namespace Tessar::OpenCity

template <> struct std::hash<Tessar::OpenCity::Pt> {
    size_t operator()(Tessar::OpenCity::Pt pt) const { return static_cast<size_t>(pt.x ^ pt.y); }
};
