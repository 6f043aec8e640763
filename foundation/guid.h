#pragma once

#include <cstdint>

namespace Tessar {

// The process-wide counter of ids for timers and state-machine controllers.
struct GUID {
    static uint32_t GetCurrentUid(); // 1 on the first call, then one more each time
    static uint32_t currentUid_;     // the next id
};

} // namespace Tessar
