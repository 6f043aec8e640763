#pragma once

#include "platform/core/math.h"

namespace platform {

// A component that bursts its object when something strikes it.
struct Breakable {
    virtual ~Breakable() = default;
    virtual void Shatter(Vector3 point) = 0;
};

} // namespace platform
