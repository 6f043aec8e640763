#pragma once

namespace Tessar::OpenCity {

struct AreaBlockVo;

struct CityUtil {
    static int GetBossCount(const AreaBlockVo& block); // bosses that count for the progress
};

struct CityHelper {
    static void ShowWorldProgress(bool show); // on the main screen
};

} // namespace Tessar::OpenCity
