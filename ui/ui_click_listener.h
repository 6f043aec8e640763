#pragma once

#include "platform/core/delegate.h"
#include "platform/scene/object.h"
#include "platform/ui/pointer_event.h"

namespace Tessar::Common {

// Makes any piece of the interface something to click.
class UiClickListener : public platform::Component, public platform::PointerClickHandler {
public:
    platform::Action onClick;

    static platform::Ref<UiClickListener> Get(platform::Ref<platform::SceneObject> go) { // added when there is none
        return go->GetOrAddComponent<UiClickListener>();
    }
    void OnPointerClick(const platform::PointerEvent&) override {
        if (onClick) onClick();
    }
    FIELDS_OF(UiClickListener, platform::Component)
};

} // namespace Tessar::Common
