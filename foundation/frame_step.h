#pragma once

#include "foundation/profiler_sample.h"
#include "platform/core/log.h"

namespace Tessar {

// Runs one of the steps that a frame is made of. What it throws is logged and ends this step alone, not the frame.
template <class F> void FrameStep(const char* name, F&& step) {
    ProfilerSample::Begin(name);
    platform::Guarded(name, step);
    ProfilerSample::End();
}

} // namespace Tessar
