/*
 * Prints log lines to stderr, or hands them to a sink while one is set. A line that repeats is
 * only counted in `recent`, and its count is printed when the entry is dropped. No timer does
 * this: it takes a later Write to the console or EndRepeats.
 */
#include "platform/core/log.h"

#include <chrono>
#include <cstdio>
#include <map>
#include <mutex>

#include "platform/core/log_repeats.h"

namespace platform::log {
namespace {
// A sink runs with this held, so it is recursive to let a sink log on the same thread.
std::recursive_mutex mutex;
std::function<void(Severity, std::string_view)> sink;

using Clock = std::chrono::steady_clock;
constexpr auto QuietTime = std::chrono::seconds(5);
struct Line {
    Clock::time_point written;
    int repeats = 0; // since then
};
std::map<std::string, Line> recent; // by title and text

// Forgets lines written before that time, telling how often they came again.
void Forget(Clock::time_point before) {
    std::erase_if(recent, [before](auto& entry) {
        auto& [text, line] = entry;
        if (line.written > before) return false;
        if (line.repeats > 0) fmt::print(stderr, "{} ({} times more)\n", text, line.repeats);
        return true;
    });
}
} // namespace

void Write(Severity severity, std::string_view text) {
    static constexpr const char* Titles[] = {"info", "warning", "error"};
    std::lock_guard lock(mutex);
    if (sink) return sink(severity, text);
    auto line = fmt::format("{}: {}", Titles[static_cast<int>(severity)], text);
    auto now = Clock::now();
    // Repeats don't renew `written`. A line logged at 0, 1, 2 and 6 seconds is printed at 0, then
    // at 6 as "2 times more" and once afresh.
    Forget(now - QuietTime);
    auto [known, isNew] = recent.try_emplace(line, Line{now});
    if (isNew) fmt::print(stderr, "{}\n", line);
    else ++known->second.repeats;
}

void EndRepeats() {
    std::lock_guard lock(mutex);
    Forget(Clock::now());
}

void CaughtException(std::string_view source) {
    try {
        // Rethrows the current exception to learn its type; with none active this ends the
        // program.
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
