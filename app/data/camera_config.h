/*
 * Holds the camera's fields of view, by default 5 degrees wider for Boss than for Normal, and the
 * noise profile of screen shake.
 */
#pragma once

#include "platform/assets/asset.h"
#include "platform/cameras/noise_profile.h"

namespace Tessar {

// Fields of view, in degrees.
struct CameraViewCfg {
    int Normal = 30;
    int Boss = 35;
    FIELDS(CameraViewCfg, Normal, Boss)
};

// "Prefabs/Config/ScreenShakeNoise.asset"
struct ScreenShakeNoise : platform::Asset {
    platform::NoiseProfile defaultSetting;
    FIELDS_OF(ScreenShakeNoise, platform::Asset, defaultSetting)
};

} // namespace Tessar
