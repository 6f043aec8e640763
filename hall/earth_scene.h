#pragma once

#include <vector>

#include "city/city_icon_info.h"
#include "platform/scene/object.h"

namespace Tessar {

// The world globe. The player turns it and taps the city that he wants to enter.
class EarthScene : public platform::Component {
public:
    std::vector<CityIconInfo> cityIconInfos;
    float RotationSpeed = 10; // degrees for each pixel

    platform::Routine ShowNextDifficlutCity(CityIconInfo cityIcon); // a city has become open

    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;
    FIELDS_OF(EarthScene, platform::Component, cityIconInfos, RotationSpeed)

private:
    void Lay(const CityIconInfo& city);
    bool IsLocked(int difficulty) const;
    void Drag();
    void Tap(const CityIconInfo& city);

    platform::Ref<platform::SceneObject> dragObj; // under the pointer when it went down: the globe or an icon
    platform::Vector3 lastMousePos{0};
    bool canTouch = false;
};

} // namespace Tessar
