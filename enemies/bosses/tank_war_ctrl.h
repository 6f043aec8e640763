#pragma once

#include "foundation/scene_singleton.h"

namespace Tessar::TankWar {

// The tank battle. There are no enemy tanks yet.
class TankWarCtrl : public SceneSingleton<TankWarCtrl> {
public:
    platform::Ref<platform::SceneObject> sceneObj; // the arena

    void InitTankWar(); // the hero arrives, in his tank

    FIELDS_OF(TankWarCtrl, platform::Component, sceneObj)
};

} // namespace Tessar::TankWar
