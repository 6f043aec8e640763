#pragma once

#include <string>

#include "platform/assets/asset.h"

namespace platform {
struct AnimationClip;
}

namespace Tessar {

// A clip that takes the place of another one.
struct WeaponOverrideAnimInfo {
    std::string animKey; // name of the clip that is replaced
    platform::AssetRef<platform::AnimationClip> animClip;
    FIELDS(WeaponOverrideAnimInfo, animKey, animClip)
};

} // namespace Tessar
