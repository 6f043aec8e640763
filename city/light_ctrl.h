#pragma once

#include "foundation/singleton.h"
#include "platform/core/math.h"
#include "platform/scene/object.h"
#include "platform/scene/surroundings.h"

namespace Tessar::OpenCity {

// Brings back the light of day after a dark place.
class LightCtrl : public Singleton<LightCtrl> {
public:
    platform::Color normalEnvColor;                 // of the first scene's soft light
    platform::Ref<platform::SceneObject> mainLight; // its sun, or null

    void Init();
    void Switch(bool day = true); // always to the day

private:
    platform::Surroundings _normal; // of the first scene: a city's fog ends, too
};

} // namespace Tessar::OpenCity
