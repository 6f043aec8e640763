#pragma once
// Components that hand what happens to their object on to logic objects.

#include <any>

#include "platform/core/delegate.h"
#include "platform/scene/component.h"

namespace Tessar::EngineNative {

// Tells nothing while it is disabled.
class TriggerWrapper : public platform::Component {
public:
    using Handler = platform::Delegate<void(const std::any&, platform::Ref<platform::Collider>)>;

    std::any ExtraParam; // passed to the handlers, with the other collider
    Handler TriggerEnterAction, TriggerStayAction, TriggerExitAction;

    void OnTriggerEnter(platform::Ref<platform::Collider> other) override { Tell(TriggerEnterAction, other); }
    void OnTriggerStay(platform::Ref<platform::Collider> other) override { Tell(TriggerStayAction, other); }
    void OnTriggerExit(platform::Ref<platform::Collider> other) override { Tell(TriggerExitAction, other); }
    FIELDS_OF(TriggerWrapper, platform::Component)

private:
    void Tell(const Handler& handler, platform::Ref<platform::Collider> other);
};

// Tells its collisions also while it is disabled.
class CollisionWrapper : public platform::Component {
public:
    using Handler = platform::Delegate<void(const std::any&, const platform::Collision&)>;

    std::any ExtraParam;
    Handler CollisionEnterAction, CollisionStayAction, CollisionExitAction;

    void OnCollisionEnter(const platform::Collision& collision) override { Tell(CollisionEnterAction, collision); }
    void OnCollisionStay(const platform::Collision& collision) override { Tell(CollisionStayAction, collision); }
    void OnCollisionExit(const platform::Collision& collision) override { Tell(CollisionExitAction, collision); }
    FIELDS_OF(CollisionWrapper, platform::Component)

private:
    void Tell(const Handler& handler, const platform::Collision& collision);
};

// The events that animation clips of its object send under these two names.
class AnimationEventWrapper : public platform::Component {
public:
    platform::Action AnimationTriggerAction, AnimationEndAction;

    void AnimationTrigger();
    void AnimationEnd();
    METHODS(AnimationEventWrapper, AnimationTrigger, AnimationEnd)
    FIELDS_OF(AnimationEventWrapper, platform::Component)
};

// Does nothing by itself: somebody's routines run on it.
class BaseScript : public platform::Component {
public:
    FIELDS_OF(BaseScript, platform::Component)
};

} // namespace Tessar::EngineNative
