#pragma once

#include <string>

#include "platform/scene/component.h"

namespace Tessar {

// Opens a door of the tutorial or the hall while the hero stands in the trigger.
class GuideDoorTrigger : public platform::Component {
public:
    std::string doorPath; // below the stage, in the hall below this object's grandparent; empty: "homeDoor"

    void OnTriggerEnter(platform::Ref<platform::Collider> other) override { Play(other, "HomeDoorOpen"); }
    void OnTriggerExit(platform::Ref<platform::Collider> other) override { Play(other, "HomeDoorClose"); }
    FIELDS_OF(GuideDoorTrigger, platform::Component, doorPath)

private:
    void Play(platform::Ref<platform::Collider> other, const char* state);
};

} // namespace Tessar
