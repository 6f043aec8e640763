#pragma once

#include "platform/core/math.h"

namespace Tessar {

struct ColorUtil {
    static platform::Color GetColorByQuality(int quality); // of an item
    static platform::Color GetLevelColor(int level);
};

} // namespace Tessar
