#pragma once

#include "platform/cameras/noise_profile.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/render/post_process.h"

// The play camera: follows the hero and shakes. Sits on the main virtual camera, below a rig that stands at the origin.
class CameraController : public platform::Component {
public:
    platform::Ref<platform::VirtualCamera> MainVirtualCamera;
    platform::Ref<platform::PostProcess> PostProcess; // of the scene's main camera
    float shakeTime = 0;                              // seconds of shaking left
    bool parentReset = false;                         // the rig is on its way back to the origin
    platform::NoiseProfile shakeScreenSetting;

    void Init(); // in each new scene
    void SetFocus(platform::Ref<platform::Transform> target);
    void SetFile(int file); // field of view, degrees
    void ShakeCamera(float time, float force);

    void OnFrame() override;

    FIELDS_OF(CameraController, Component)

private:
    std::vector<platform::Ref<platform::VirtualCamera>> shaken_; // each that was live when a shake began
};
