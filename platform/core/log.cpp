#include "platform/core/log.h"

#include <cstdio>
#include <mutex>

namespace platform::log {
namespace {
std::recursive_mutex mutex;
std::function<void(Severity, std::string_view)> sink;
} // namespace

void Write(Severity severity, std::string_view text) {
    static constexpr const char* Titles[] = {"info", "warning", "error"};
    std::lock_guard lock(mutex);
    if (sink) return sink(severity, text);
    fmt::print(stderr, "{}: {}\n", Titles[static_cast<int>(severity)], text);
}

void CaughtException(std::string_view source) {
    try {
        throw;
    } catch (const std::exception& e) {
        Error("{} threw: {}", source, e.what());
    } catch (...) {
        Error("{} threw something unknown", source);
    }
}

void Capture(std::function<void(Severity, std::string_view)> newSink) {
    std::lock_guard lock(mutex);
    sink = std::move(newSink);
}

} // namespace platform::log
