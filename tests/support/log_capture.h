/*
 * Takes over the log for as long as the object lives and sorts each text by severity into `errors`
 * or `others`. A test can search the errors or take them out; FailForErrors then reports those
 * that remain.
 */
#pragma once

#include <algorithm>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "platform/core/log.h"

// Collects what is logged during a test, in place of the console.
class LogCapture {
public:
    LogCapture() {
        // The callback holds `this`. That is why the class can't be copied and why the destructor
        // has to take the callback away.
        platform::log::Capture([this](platform::log::Severity severity, std::string_view text) {
            (severity == platform::log::Severity::Error ? errors : others).emplace_back(text);
        });
    }
    ~LogCapture() { platform::log::Capture({}); }
    LogCapture(const LogCapture&) = delete;

    bool HasError(std::string_view part) const {
        return std::ranges::any_of(errors, [&](auto& text) { return text.find(part) != text.npos; });
    }
    std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }

    void FailForErrors() const { // those that are left
        for (auto& error : errors) ADD_FAILURE() << "logged: " << error;
    }

    std::vector<std::string> errors, others;
};
