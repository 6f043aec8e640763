/*
 * Turns the 32-bit output of one seeded generator into numbers, picks and shuffles. Every random
 * value comes from Draw, so the same seed and the same order of calls give the same results, and
 * one draw more or less shifts all that follow. Init must come first, or Draw throws.
 */
#include "foundation/random_mananger.h"

#include <algorithm>
#include <climits>
#include <numeric>

namespace Tessar {

void RandomMananger::Init(int initSeed) { _random.emplace(static_cast<uint32_t>(initSeed)); }

uint32_t RandomMananger::Draw() {
    if (!_random) throw std::logic_error("RandomMananger has no seed yet");
    return (*_random)();
}

int RandomMananger::Next() { return Next(INT_MAX); }

int RandomMananger::Next(int maxValue) {
    if (maxValue <= 0) return maxValue;
    return Next(0, maxValue);
}

int RandomMananger::Next(int minValue, int maxValue) {
    int64_t size = static_cast<int64_t>(maxValue) - minValue;
    // A range of one value or none gives its lower end and uses up no draw.
    if (size <= 1) return minValue;
    // Scales the draw by keeping the upper 32 bits of the product: with a size of 10, a draw of
    // 2147483648 gives 5.
    return static_cast<int>(minValue + static_cast<int64_t>(static_cast<uint64_t>(size) * Draw() >> 32));
}

float RandomMananger::Next(float minValue, float maxValue) {
    return minValue + (maxValue - minValue) * static_cast<float>(NextDouble());
}

int RandomMananger::Next(int minValue, int maxValue, std::span<const int> reject) {
    std::vector<int> allowed;
    for (int value = minValue; value < maxValue; ++value)
        if (std::ranges::find(reject, value) == reject.end()) allowed.push_back(value);
    if (allowed.empty()) throw std::invalid_argument("No int values for random");
    return allowed[Next(static_cast<int>(allowed.size()))];
}

int RandomMananger::InRange(const std::vector<int>& range) {
    // [2, 4] becomes Next(2, 5), so 4 can come up; an empty or longer list gives 0.
    return range.empty() || range.size() > 2 ? 0 : Next(range.front(), range.back() + 1);
}

double RandomMananger::NextDouble() { return Draw() / 4294967296.0; }

std::optional<std::vector<int>> RandomMananger::RandomSelectIndex(int count, int total) {
    if (total < count) return std::nullopt;
    std::vector<int> left(total), drawn;
    std::iota(left.begin(), left.end(), 0);
    for (; count > 0; --count) {
        int& slot = left[Next(static_cast<int>(left.size()))];
        drawn.push_back(slot);
        // The last index fills the gap, so none is drawn twice and nothing has to shift.
        slot = left.back();
        left.pop_back();
    }
    return drawn;
}

std::queue<int> RandomMananger::RandomQueue(std::queue<int> queue) {
    std::vector<int> values;
    for (; !queue.empty(); queue.pop()) values.push_back(queue.front());
    while (!values.empty()) {
        int& drawn = values[Next(static_cast<int>(values.size()))];
        queue.push(drawn);
        drawn = values.back();
        values.pop_back();
    }
    return queue;
}

} // namespace Tessar
