#pragma once

namespace Tessar {

// Named marks around the steps of a frame, for a profiler to pick up. They cost nothing.
struct ProfilerSample {
    static inline bool Enable = true;
    static void Begin(const char* /*name*/) {}
    static void End() {}
};

} // namespace Tessar
