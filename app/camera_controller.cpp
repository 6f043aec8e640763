/*
 * Steers the main virtual camera's target and field of view, and shakes whichever camera is live.
 * ShakeCamera adds noise to that camera and sets a timer; OnFrame counts it down, removes the
 * noise and then leads the rig back to the origin over the following frames. MainVirtualCamera
 * must be set before SetFocus or SetFile is called.
 */
#include "app/camera_controller.h"

#include "app/data/camera_config.h"
#include "app/resource_manager.h"
#include "platform/cameras/camera_driver.h"
#include "platform/cameras/camera_noise.h"
#include "platform/core/time.h"
#include "platform/render/camera.h"
#include "platform/scene/object.h"

using namespace platform;

namespace {

Ref<VirtualCamera> LiveCamera() {
    auto driver = CameraDriver::Main();
    return driver ? driver->Live() : nullptr;
}

void StopNoise(Ref<VirtualCamera> camera) {
    if (!camera) return;
    if (auto noise = camera->gameObject()->GetComponent<CameraNoise>()) camera->gameObject()->RemoveComponent(noise);
}

} // namespace

void CameraController::Init() {
    auto camera = Camera::Main();
    PostProcess = camera ? camera->gameObject()->GetComponent<platform::PostProcess>() : nullptr;
    auto noise =
        Tessar::ResourceManager::Instance().SyncLoad<Tessar::ScreenShakeNoise>("Prefabs/Config/ScreenShakeNoise.asset");
    // Without the asset the previous setting stays.
    if (noise) shakeScreenSetting = noise->defaultSetting;
}

void CameraController::SetFocus(Ref<Transform> target) {
    MainVirtualCamera->follow = target;
    MainVirtualCamera->lookAt = target;
}

void CameraController::SetFile(int file) { MainVirtualCamera->fieldOfView = static_cast<float>(file); }

void CameraController::ShakeCamera(float time, float force) {
    if (time <= 0) return; // nothing would end it
    parentReset = false;
    // A new shake replaces the time left instead of adding to it: with 0.5 s left, a call with 0.2
    // leaves 0.2.
    shakeTime = time;
    auto live = LiveCamera();
    if (!live) return;
    auto noise = live->gameObject()->GetOrAddComponent<CameraNoise>();
    noise->profile = shakeScreenSetting;
    noise->amplitude = force * 10;
    noise->frequency = 20;
    // A camera may be listed twice; StopNoise then finds nothing to remove the second time.
    shaken_.push_back(live);
}

void CameraController::OnFrame() {
    if (shakeTime > 0) {
        shakeTime -= time::Delta();
        if (shakeTime <= 0) {
            shakeTime = 0;
            parentReset = true;
            StopNoise(MainVirtualCamera);
            StopNoise(LiveCamera());
            for (auto& camera : shaken_) StopNoise(camera); // it may have lost the picture meanwhile
            shaken_.clear();
        }
    }
    if (!parentReset) return;
    constexpr float Near = 0.05f;
    auto rig = transform()->parent();
    // Covers a share of the remaining way in each frame: at 0.02 s a frame that is 0.2, so a
    // distance of 1 becomes 0.8. Such steps shrink without arriving, hence the jump to the origin
    // once within Near.
    if (rig) rig->SetPosition(Lerp(rig->position(), Vector3(0), 10 * time::Delta()));
    if (rig && Length(rig->position()) > Near) return;
    if (rig) rig->SetPosition(Vector3(0));
    parentReset = false;
}

RECORD(CameraController)
