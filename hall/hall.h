#pragma once

#include "foundation/engine_object.h"

namespace Tessar {

class TechNPCTip;

// The hall between two runs; its body is the scene's root object "home".
class Hall : public EngineNative::EngineObject {
public:
    Hall();
    ~Hall() override;

    platform::Ref<platform::SceneObject> CameraRig; // "CM_Hall", where the scene has one
    platform::Own<TechNPCTip> NpcTip;               // the robot that knows all hints
    platform::Vector3 BirthPosition{0};             // where the hero arrives

    static Hall& Enter(); // the loaded scene's, shown and with its music
    void Init();
    void Clear();
};

} // namespace Tessar
