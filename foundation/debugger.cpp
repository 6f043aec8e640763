/*
 * Turns log calls into text and passes each to the platform log, to the one listener if it is set,
 * and to LogCollector while collecting is on. The level is checked first, so a dropped message is
 * never formatted. A faulty format string falls back to the raw text, and the listener runs inside
 * Guarded.
 */
#include "foundation/debugger.h"

#include <fmt/format.h>

#include "foundation/log_collector.h"
#include "platform/core/log.h"
#include "platform/core/type_name.h"

namespace Tessar::utils {
namespace {

Debugger::LogCallback s_LogCallbackHandler;

void Collect(std::string_view tag, std::string_view text) {
    // The flag is read for each line, so collecting can be switched at any time; title and tag are
    // added for the collector alone.
    if (Debugger::logCollectEnabled) LogCollector::print(fmt::format("{}{}{}", Debugger::GetNowTitle(), tag, text));
}

// Our makers write "{0:F2}" for two decimals.
std::string TranslateFormats(std::string_view str) {
    std::string result(str);
    for (size_t at = 0; (at = result.find(":F", at)) != result.npos; ++at) {
        size_t open = result.rfind('{', at), close = result.find('}', at);
        if (open == result.npos || close == result.npos) continue;
        // Only digits may stand between the brace and ":F", and at least one digit, with nothing
        // else, between the F and the closing brace. So "{0:F2}" becomes "{0:.2f}", while "{0:F}"
        // and "{name:F2}" stay as they are.
        bool placeholder = open + 1 < at && result.find_first_not_of("0123456789", open + 1) == at && at + 2 < close &&
                           result.find_first_not_of("0123456789", at + 2) == close;
        if (placeholder) result.replace(at, close - at, ":." + result.substr(at + 2, close - at - 2) + "f");
    }
    return result;
}

} // namespace

// There is one slot, so a new listener replaces the one before.
void Debugger::AddLogMessageReceived(LogCallback listener) { s_LogCallbackHandler = std::move(listener); }

void Debugger::RemoveLogMessageReceived(const LogCallback& listener) {
    // Compared first, so that an owner whose listener was already replaced doesn't remove its
    // successor.
    if (s_LogCallbackHandler == listener) s_LogCallbackHandler = nullptr;
}

std::string Debugger::Fill(std::string_view str, fmt::format_args args) {
    try {
        return fmt::vformat(TranslateFormats(str), args);
    } catch (const fmt::format_error&) {
        return std::string(str); // a message with a faulty placeholder still tells more than none
    }
}

void Debugger::Emit(Kind kind, const std::string& text) {
    using platform::log::Severity;
    // The listener comes first and gets the bare text, with an empty stack trace.
    if (s_LogCallbackHandler) platform::Guarded("log listener", [&] { s_LogCallbackHandler(text, "", kind); });
    platform::log::Write(kind == Kind::Info      ? Severity::Info
                         : kind == Kind::Warning ? Severity::Warning
                                                 : Severity::Error,
                         text);
    Collect(kind == Kind::Info ? " [Log] " : kind == Kind::Warning ? " [Waring] " : " [Error] ", text);
}

void Debugger::LogException(const std::exception& e) {
    // Exceptions rank below errors in number, at -1, so they still come through at LogLevel_ERROR;
    // it takes a lower level such as LogLevel_None to drop them.
    if (LogLevel < LogLevel_EXCEPTION) return;
    if (s_LogCallbackHandler)
        platform::Guarded("log listener", [&] { s_LogCallbackHandler(e.what(), "", Kind::Exception); });
    // The type name goes to the platform log only; the listener and the collector get just the
    // exception's text.
    platform::log::Write(platform::log::Severity::Error, platform::TypeName(typeid(e)) + ": " + e.what());
    Collect(" [Exception] ", e.what());
}

void Debugger::LogException(std::string_view str, const std::exception& e) {
    if (LogLevel < LogLevel_EXCEPTION) return;
    std::string text(str);
    if (s_LogCallbackHandler)
        platform::Guarded("log listener", [&] { s_LogCallbackHandler(text, "", Kind::Exception); });
    // Appended after the listener has run, which therefore gets the caller's text alone, while the
    // log and the collector get both.
    text.append("\n").append(e.what());
    platform::log::Write(platform::log::Severity::Error, text);
    Collect(" [Exception] ", text);
}

std::string Debugger::GetNowTitle() { return fmt::format("[{}] ", LocalTimeOfDay()); }

} // namespace Tessar::utils
