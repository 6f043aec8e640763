#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

namespace Tessar {

// The machine stands in another time zone, told by its rules: "CST5CDT,M3.2.0/0,M11.1.0/1".
class TimeZone {
public:
    explicit TimeZone(const char* rules) {
        if (auto* zone = std::getenv("TZ")) before_ = zone;
        Set(rules);
    }
    ~TimeZone() { Set(before_ ? before_->c_str() : nullptr); }
    TimeZone(const TimeZone&) = delete;

    // Where summer ends on a Saturday at midnight, so that its last hour comes twice.
    static constexpr char Santiago[] = "<-04>4<-03>,M9.1.6/24,M4.1.6/24";

private:
    static void Set(const char* zone) {
        zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
        tzset();
    }
    std::optional<std::string> before_;
};

} // namespace Tessar
