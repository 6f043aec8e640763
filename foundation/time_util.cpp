/*
 * Converts Unix milliseconds to local calendar time and formats durations. Midnights come from the
 * calendar and not from adding 24 hours, because a day on which the clocks change is longer or
 * shorter.
 */
#include "foundation/time_util.h"

#include <cmath>
#include <fmt/format.h>

#include "platform/core/time.h"

namespace Tessar {

int64_t TimeUtil::GetTimeStamp(bool bflag) {
    int64_t now = platform::time::WallMilliseconds();
    return bflag ? std::llrint(static_cast<double>(now) / 1000) : now;
}

std::tm TimeUtil::ToDateTime(int64_t timestamp) {
    // Rounds down before 1970, too: -1 gives second -1, not 0.
    std::time_t seconds = timestamp / 1000 - (timestamp % 1000 < 0);
    std::tm local{};
    localtime_r(&seconds, &local);
    return local;
}

std::string TimeUtil::ConvertTime(int seconds) {
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string TimeUtil::ToTimeMMSS(int seconds) { return fmt::format("{:02}:{:02}", seconds / 60, seconds % 60); }

// Midnight itself does not count: one millisecond earlier is still yesterday. Future times do
// count.
bool TimeUtil::CheckIsToday(int64_t timestamp) { return NextMidnight(timestamp - 1) > GetTimeStamp(false); }

int64_t TimeUtil::NextMidnight(int64_t timestamp) {
    constexpr int64_t Hour = 3600 * 1000;
    std::tm midnight = ToDateTime(timestamp);
    // mktime turns a day 32 into the first days of the next month.
    ++midnight.tm_mday;
    midnight.tm_hour = midnight.tm_min = midnight.tm_sec = 0;
    midnight.tm_isdst = -1; // the clocks may change until then
    int64_t found = static_cast<int64_t>(std::mktime(&midnight)) * 1000;
    bool isSecond = ToDateTime(found - Hour).tm_mday == midnight.tm_mday; // the clocks go back to it
    return isSecond ? found - Hour : found;
}

} // namespace Tessar
