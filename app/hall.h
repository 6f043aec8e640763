#pragma once

#include "foundation/engine_object.h"

namespace Tessar {

// The hall between two runs; its body is the scene's root object "home".
class Hall : public EngineNative::EngineObject {
public:
    platform::Ref<platform::SceneObject> CameraRig; // "CM_Hall", where the scene has one
    platform::Vector3 BirthPosition{0};             // where the hero arrives

    void Init();
};

} // namespace Tessar
