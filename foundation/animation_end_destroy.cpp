/*
 * Picks an animator once, or else a plain animation, and destroys the object when that has ended.
 */
#include "foundation/animation_end_destroy.h"

#include "platform/scene/object.h"

namespace Tessar {

void AnimationEndDestroy::OnCreate() {
    _animator = gameObject()->GetComponent<platform::Animator>();
    if (!_animator) _animation = gameObject()->GetComponent<platform::Animation>();
}

void AnimationEndDestroy::OnFrame() {
    // A normalized time of 1 is one full run. With neither component this stays false and the
    // object remains.
    bool ended = _animator ? _animator->NormalizedTime() >= 1 : _animation && !_animation->IsPlaying();
    if (ended) gameObject()->Destroy();
}

} // namespace Tessar

RECORD(Tessar::AnimationEndDestroy)
