#pragma once
// The engine's own random source. The game's seeded one, which shapes layouts and drops, is RandomMananger.

#include <cstdint>
#include <vector>

namespace platform::random {

void Seed(uint64_t seed);
float Value();                     // from 0 to 1, both included
float Fraction();                  // from 0 to 1, without 1
float Range(float min, float max); // both included
int Range(int min, int max);       // without max; min when the range is empty

// One entry of a list that isn't empty. Take removes it.
template <class List> auto& Any(List&& list) { return list[Range(0, static_cast<int>(list.size()))]; }
template <class T> T Take(std::vector<T>& list) {
    auto place = list.begin() + Range(0, static_cast<int>(list.size()));
    T taken = std::move(*place);
    list.erase(place);
    return taken;
}

} // namespace platform::random
