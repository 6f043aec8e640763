#pragma once

#include "platform/core/fields.h"

namespace platform {

// What fills a scene with light and haze. Each scene begins with those of its file; the game may change them.
struct Surroundings {
    Color ambientColor{1, 1, 1, 1}; // of the soft light from all sides
    bool fog = false;
    Color fogColor{0.5f, 0.5f, 0.5f, 1};
    float fogStart = 30, fogEnd = 60; // distances from the camera: where it begins, and where it hides everything
    FIELDS(Surroundings, ambientColor, fog, fogColor, fogStart, fogEnd)
};

} // namespace platform
