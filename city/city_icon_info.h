#pragma once

#include <vector>

#include "platform/core/fields.h"

namespace platform {
class SceneObject;
}

namespace Tessar {

// One city on the world globe.
struct CityIconInfo {
    int cityIconIndex = 0;
    platform::Ref<platform::SceneObject> cityIcon;                    // with the trigger that is tapped
    int cityId = 0;                                                   // CityAreaConfig
    platform::Ref<platform::SceneObject> lockObj;                     // shown while it can't be entered
    std::vector<platform::Ref<platform::SceneObject>> cityPathPoints; // the dots that lead there
    FIELDS(CityIconInfo, cityIconIndex, cityIcon, cityId, lockObj, cityPathPoints)
};

} // namespace Tessar
