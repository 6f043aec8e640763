#pragma once
// The one entry of all the game's log lines:
//
//     utils::Debugger::LogError("不存在TriggerId{0}", id);
//
// Placeholders are filled only when there are arguments. Nothing here throws. Callable from every thread.

#include <atomic>
#include <exception>
#include <fmt/core.h>
#include <string>
#include <string_view>

#include "platform/core/delegate.h"

namespace Tessar::utils {

// Some of it has no caller yet.
class Debugger {
public:
    static constexpr int LogLevel_None = -999;
    static constexpr int LogLevel_EXCEPTION = -1;
    static constexpr int LogLevel_ERROR = 0;
    static constexpr int LogLevel_WARN = 1;
    static constexpr int LogLevel_LOG = 2;
    static constexpr int LogLevel_ALL = 999;

    enum class Kind { Error = 0, Warning = 2, Info = 3, Exception = 4 };
    // Gets the text, a stack trace (empty where there is none) and the kind.
    using LogCallback = platform::Delegate<void(const std::string&, const std::string&, Kind)>;

    static inline std::atomic<int> LogLevel = LogLevel_ALL;    // less important messages are dropped
    static inline std::atomic<bool> logCollectEnabled = false; // hand every line to LogCollector, too

    static void setLogLevel(int level) { LogLevel = level; }
    static void AddLogMessageReceived(LogCallback listener); // before other threads log
    static void RemoveLogMessageReceived(const LogCallback& listener);

    template <class... Args> static void Log(std::string_view str, const Args&... args) {
        if (LogLevel >= LogLevel_LOG) Emit(Kind::Info, Compose(str, args...));
    }
    template <class... Args> static void LogWarning(std::string_view str, const Args&... args) {
        if (LogLevel >= LogLevel_WARN) Emit(Kind::Warning, Compose(str, args...));
    }
    template <class... Args> static void LogError(std::string_view str, const Args&... args) {
        if (LogLevel >= LogLevel_ERROR) Emit(Kind::Error, Compose(str, args...));
    }

    // Any other value, as its text.
    template <class T>
    requires(!std::is_convertible_v<const T&, std::string_view>) static void Log(const T& message) {
        Log("{0}", message);
    }
    template <class T>
    requires(!std::is_convertible_v<const T&, std::string_view>) static void LogWarning(const T& message) {
        LogWarning("{0}", message);
    }
    template <class T>
    requires(!std::is_convertible_v<const T&, std::string_view>) static void LogError(const T& message) {
        LogError("{0}", message);
    }

    static void LogException(const std::exception& e);
    static void LogException(std::string_view str, const std::exception& e);

    static std::string GetNowTitle(); // "[12:30:05.1234567] ", local time

private:
    template <class... Args> static std::string Compose(std::string_view str, const Args&... args) {
        if constexpr (sizeof...(Args) == 0) return std::string(str);
        else return Fill(str, fmt::make_format_args(Printable(args)...));
    }
    // Enumerations print their name when they have ENUM_NAMES, else their number.
    template <class T> static decltype(auto) Printable(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            if constexpr (requires { EnumNamesOf(value); })
                return ValueName(EnumNamesOf(value), static_cast<int>(value));
            else return std::to_string(static_cast<long long>(value));
        } else if constexpr (std::is_base_of_v<std::exception, T>) {
            return std::string(value.what());
        } else if constexpr (std::is_same_v<T, const char*> || std::is_same_v<T, char*>) {
            return std::string_view(value ? value : "");
        } else {
            return (value);
        }
    }
    static std::string Fill(std::string_view str, fmt::format_args args);
    static void Emit(Kind kind, const std::string& text);
};

} // namespace Tessar::utils
