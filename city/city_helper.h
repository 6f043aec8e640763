#pragma once

#include "dungeon/point.h"

namespace Tessar::OpenCity {

struct AreaBlockVo;

struct CityUtil {
    static int GetBossCount(const AreaBlockVo& block); // bosses that count for the progress
};

struct CityHelper {
    static float GetWorldProgress();          // the part of its bosses that are beaten, 0 to 1; 0 without a city
    static void ShowWorldProgress(bool show); // on the main screen
    static Direction GetReverseDirection(Direction direction);
};

} // namespace Tessar::OpenCity
