#pragma once

#include <array>
#include <string>

#include "platform/core/math.h"

namespace Tessar {

// Hints for the player, shown while scenes load.
struct TipHelper {
    static void Init(); // begins at a random one
    static std::string GetNextTip();
    static void ShowTip(std::string text, const platform::Color& color); // for a moment, over everything

    static const std::array<const char*, 10> tipList;
    static int tipIndex; // of the one shown last
};

} // namespace Tessar
