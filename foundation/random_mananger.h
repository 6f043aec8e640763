#pragma once

#include <optional>
#include <queue>
#include <random>
#include <span>
#include <stdexcept>
#include <vector>

#include "foundation/singleton.h"

namespace Tessar {

// The seeded source of layouts, drops and everything else that is made up for a run.
// Ranges leave out their upper end. Some of it has no caller yet.
class RandomMananger : public Singleton<RandomMananger> {
public:
    void Init(int initSeed); // before the first draw

    int Next();
    int Next(int maxValue); // 0 and less give maxValue itself
    int Next(int minValue, int maxValue);
    float Next(float minValue, float maxValue);
    int Next(int minValue, int maxValue, std::span<const int> reject); // none of these, or it throws; not called yet
    double NextDouble();                                               // from 0 to 1
    int InRange(const std::vector<int>& range); // a table's [minimum, maximum], both included; a single number is both

    template <class T> const T& Select(const std::vector<T>& list) { return Pick<T>(list, "list cannot empty"); }
    template <class T> const T& Select(std::span<T> array) { return Pick<T>(array, "array cannot empty"); }

    // The index of an item, drawn by its weight; -1 when no item has any.
    template <class T, class F> int RandomWeights(const std::vector<T>& array, F&& func) {
        int sum = 0;
        for (auto& item : array) sum += func(item);
        int r = Next(sum), lo = 0;
        for (size_t i = 0; i < array.size(); ++i) {
            int hi = lo + func(array[i]);
            if (lo <= r && r < hi) return static_cast<int>(i);
            lo = hi;
        }
        return -1;
    }

    // `count` different ones of 0 to total - 1, in the order drawn; nothing when there are too few.
    std::optional<std::vector<int>> RandomSelectIndex(int count, int total);
    std::queue<int> RandomQueue(std::queue<int> queue); // the same values in another order

private:
    template <class T> const T& Pick(std::span<const T> items, const char* error) {
        if (items.empty()) throw std::invalid_argument(error);
        return items[Next(static_cast<int>(items.size()))];
    }
    uint32_t Draw();

    std::optional<std::mt19937> _random;
};

} // namespace Tessar
