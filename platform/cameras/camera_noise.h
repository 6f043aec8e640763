#pragma once

#include "platform/cameras/noise_profile.h"
#include "platform/scene/component.h"

namespace platform {

// Shakes the picture while the virtual camera on the same object is live.
struct CameraNoise : Component {
    NoiseProfile profile;
    float amplitude = 1; // times the profile's
    float frequency = 1; // likewise

    struct Shake {
        Vector3 position{0}, rotation{0}; // units and degrees, in the camera's own space
    };
    Shake At(double seconds) const;

    FIELDS_OF(CameraNoise, Component, profile, amplitude, frequency)
};

} // namespace platform
