#pragma once

namespace Tessar {

// Named marks around a part of the frame, for a profiler to pick up. They cost nothing.
struct ProfilerSample {
    static inline bool Enable = true; // nothing reads it yet
    static void Begin(const char* /*name*/) {}
    static void End() {}
};

} // namespace Tessar
