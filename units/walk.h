#pragma once

#include <optional>
#include <vector>

#include "platform/core/math.h"

namespace Tessar {

// Where somebody can walk, on a grid of half units.
struct Walk {
    static constexpr float HeroRadius = 0.35f, Step = 0.5f;

    std::vector<platform::Vector3> places; // that he can reach, the start first; empty when he can't stand there
    std::vector<platform::Vector3> holes;  // that he can reach, too, and where nothing carries him

    static Walk From(platform::Vector3 start, float reach, float radius = HeroRadius);
    // The nearest place where the hero stands free and isn't shut in.
    static std::optional<platform::Vector3> FreePlaceNear(platform::Vector3 place);
};

} // namespace Tessar
