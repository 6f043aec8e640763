#pragma once

#include "platform/animation/animator.h"

namespace Tessar {

// Destroys its object when the animation has come to its end.
class AnimationEndDestroy : public platform::Component {
public:
    void OnCreate() override;
    void OnFrame() override;
    FIELDS_OF(AnimationEndDestroy, platform::Component)

private:
    platform::Ref<platform::Animator> _animator;
    platform::Ref<platform::Animation> _animation; // where there is no animator
};

} // namespace Tessar
