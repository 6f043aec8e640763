/*
 * Maps a quality or a level to an opaque colour; values outside 2 to 6, so also 1, give white.
 */
#include "foundation/color_util.h"

namespace Tessar {

platform::Color ColorUtil::GetColorByQuality(int quality) {
    switch (quality) {
    case 2: return {0, 1, 0, 1};
    case 3: return {0, 0, 1, 1};
    case 4: return {160 / 255.0f, 32 / 255.0f, 240 / 255.0f, 1};
    case 5: return {1, 165 / 255.0f, 0, 1};
    case 6: return {1, 0, 0, 1};
    default: return {1, 1, 1, 1};
    }
}

// Agrees with the quality colours at 2 and 3, but has its own purple, orange and red from 4 on.
platform::Color ColorUtil::GetLevelColor(int level) {
    switch (level) {
    case 2: return {0, 1, 0, 1};
    case 3: return {0, 0, 1, 1};
    case 4: return {0.8039216f, 0, 0.8627451f, 1};
    case 5: return {1, 0.39215687f, 0, 1};
    case 6: return {0.7254902f, 0, 0, 1};
    default: return {1, 1, 1, 1};
    }
}

} // namespace Tessar
