#pragma once

#include <algorithm>
#include <span>
#include <vector>

namespace Tessar {

// Some of it has no caller yet.
struct ArrayUtil {
    static bool IntExist(std::span<const int> array, int element) {
        return std::ranges::find(array, element) != array.end();
    }
    // The first or the last place of a value; -1 when it isn't there.
    template <class T> static int FindIndex(const std::vector<T>& list, const std::type_identity_t<T>& value) {
        auto found = std::ranges::find(list, value);
        return found == list.end() ? -1 : static_cast<int>(found - list.begin());
    }
    template <class T> static int FindLastIndex(const std::vector<T>& list, const std::type_identity_t<T>& value) {
        auto found = std::find(list.rbegin(), list.rend(), value);
        return static_cast<int>(list.rend() - found) - 1;
    }
};

} // namespace Tessar
