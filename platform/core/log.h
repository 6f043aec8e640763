#pragma once
// The engine's console. The game logs through utils::Debugger, which ends here.

#include <exception>
#include <fmt/core.h>
#include <functional>
#include <string>
#include <string_view>

namespace platform::log {

enum class Severity { Info, Warning, Error };

// Callable from every thread.
void Write(Severity severity, std::string_view text);

template <class... Args> void Error(fmt::format_string<Args...> format, Args&&... args) {
    Write(Severity::Error, fmt::format(format, std::forward<Args>(args)...));
}
template <class... Args> void Warning(fmt::format_string<Args...> format, Args&&... args) {
    Write(Severity::Warning, fmt::format(format, std::forward<Args>(args)...));
}

// Logs what a callback threw, with the name of the callback. Call it within a catch block.
void CaughtException(std::string_view source);

// Everything written goes here instead of the console, until an empty function is set.
void Capture(std::function<void(Severity, std::string_view)> sink);

} // namespace platform::log

namespace platform {

// Runs one callback. What it throws is logged with its source and ends only this call.
template <class F> void Guarded(std::string_view source, F&& callback) {
    try {
        callback();
    } catch (...) {
        log::CaughtException(source);
    }
}

} // namespace platform
