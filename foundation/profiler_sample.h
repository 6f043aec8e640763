#pragma once

#include "platform/core/log.h"

namespace Tessar {

// Named marks around the steps of a frame, for a profiler to pick up. They cost nothing.
struct ProfilerSample {
    static inline bool Enable = true;
    static void Begin(const char* /*name*/) {}
    static void End() {}

    // Runs a step inside its mark. What it throws is logged and ends only this step.
    template <class F> static void Run(const char* name, F&& step) {
        Begin(name);
        platform::Guarded(name, step);
        End();
    }
};

} // namespace Tessar
