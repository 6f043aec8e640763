#pragma once

#include "platform/animation/animator.h"

namespace Tessar {

// Shakes a scene's camera by an animation.
class CameraShake : public platform::Component {
public:
    platform::Ref<platform::Animator> CamerShakeAnimator;

    void ShakeCamera();

    FIELDS_OF(CameraShake, platform::Component, CamerShakeAnimator)
};

} // namespace Tessar
