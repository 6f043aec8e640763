#pragma once
// Finds the pairs of colliders that touch. Still colliders stay in the cells of a grid over the ground; what moves is
// entered at each step and tested against what is in its cells.

#include <compare>
#include <cstdint>
#include <vector>

namespace platform::physics::grid {

struct Pair {
    uint64_t olderActivation, youngerActivation;
    int older, younger; // places of their items
    auto operator<=>(const Pair&) const = default;
};

void Place(int slot); // after an item changed
void Remove(int slot);
const std::vector<Pair>& FindPairs(); // in order of their activation
void Reset();

} // namespace platform::physics::grid
