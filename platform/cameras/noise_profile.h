#pragma once

#include <vector>

#include "platform/core/fields.h"

namespace platform {

// One layer of smooth noise on the three axes.
struct NoiseLayer {
    Vector3 frequency; // turns a second
    Vector3 amplitude; // units, or degrees for rotations
    FIELDS(NoiseLayer, frequency, amplitude)
};

// How a camera shakes: layers of noise, added up.
struct NoiseProfile {
    std::vector<NoiseLayer> position, rotation;
    FIELDS(NoiseProfile, position, rotation)
};

} // namespace platform
