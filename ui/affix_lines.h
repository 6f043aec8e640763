#pragma once

#include <cstddef>
#include <vector>

namespace platform {
class CellList;
}

namespace Tessar {

// What a weapon can do beyond its kind, in a list of "Prefabs/UI/AffixLine.prefab".
struct AffixLines {
    static constexpr size_t Most = 3; // are shown
    static void Show(platform::CellList& list, std::vector<int> affixIds);
};

} // namespace Tessar
