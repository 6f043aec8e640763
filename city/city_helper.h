#pragma once

#include <string>

#include "dungeon/point.h"

namespace Tessar {
struct CityBuildCo;
}

namespace Tessar::OpenCity {

struct AreaBlockVo;

struct CityUtil {
    static int GetBossCount(const AreaBlockVo& block); // bosses that count for the progress
};

struct CityHelper {
    static std::string PrefabPath(const CityBuildCo& build); // "{0}" in the table stands for the city's style
    static float GetWorldProgress();          // the part of its bosses that are beaten, 0 to 1; 0 without a city
    static void ShowWorldProgress(bool show); // on the main screen and the city's map, in the city
    static Direction GetReverseDirection(Direction direction);
};

} // namespace Tessar::OpenCity
