#pragma once

#include <cstdint>
#include <ctime>
#include <string>

namespace Tessar {

struct TimeUtil {
    static int64_t GetTimeStamp(bool bflag);        // now, as Unix time in seconds, or else in milliseconds
    static std::tm ToDateTime(int64_t timestamp);   // local date and time of Unix milliseconds
    static std::string ConvertTime(int seconds);    // "01:02:05"
    static std::string ToTimeMMSS(int seconds);     // "62:05"
    static bool CheckIsToday(int64_t timestamp);    // Unix milliseconds later than the last midnight
    static int64_t NextMidnight(int64_t timestamp); // the first one after it, both in Unix milliseconds
};

} // namespace Tessar
