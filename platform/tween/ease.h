#pragma once
// How a movement is spread over its time: with a slow start (In), a slow end (Out) or both.

#include "platform/core/fields.h"

namespace platform {

enum class Ease : uint8_t {
    Default, // what the surrounding asks for, else linear
    Linear,
    Hold, // stays and jumps at the end
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack, // swings out beyond its ends
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce,
};
ENUM_NAMES(Ease, Default, Linear, Hold, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
           InOutCubic, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InElastic,
           OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce)

// How far the movement has come when `t` of its time has passed, both from 0 to 1.
float Eased(Ease ease, float t);

} // namespace platform
