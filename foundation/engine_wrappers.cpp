/*
 * Components that pass engine callbacks on to delegates which logic objects fill in. An unset
 * delegate is skipped, so a listener sets only those it needs.
 */
#include "foundation/engine_wrappers.h"

namespace Tessar::EngineNative {

void TriggerWrapper::Tell(const Handler& handler, platform::Ref<platform::Collider> other) {
    // The enabled check sits here because all three trigger callbacks pass through this method.
    if (Enabled() && handler) handler(ExtraParam, other);
}

void CollisionWrapper::Tell(const Handler& handler, const platform::Collision& collision) {
    if (handler) handler(ExtraParam, collision);
}

void AnimationEventWrapper::AnimationTrigger() {
    if (AnimationTriggerAction) AnimationTriggerAction();
}

void AnimationEventWrapper::AnimationEnd() {
    if (AnimationEndAction) AnimationEndAction();
}

} // namespace Tessar::EngineNative

RECORD(Tessar::EngineNative::TriggerWrapper)
RECORD(Tessar::EngineNative::CollisionWrapper)
RECORD(Tessar::EngineNative::BaseScript)
RECORD(Tessar::EngineNative::AnimationEventWrapper)
