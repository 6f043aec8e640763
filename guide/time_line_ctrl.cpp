#include "guide/time_line_ctrl.h"

#include <algorithm>
#include <utility>

#include "guide/time_line_manager.h"
#include "platform/cameras/camera_driver.h"
#include "platform/core/time.h"
#include "platform/sequence/director.h"

namespace Tessar {

TimeLineCtrl::TimeLineCtrl(int id, platform::Ref<platform::SceneObject> instance)
    : Id(id), sceneObject(instance), transform(instance->transform()) {
    Director = transform->Find("TimeLine")->gameObject()->GetComponent<platform::Director>();
    if (Director->HasTrack("CameraTrack")) cameraTrackOutput = "CameraTrack";
    SetTimeLineCamera();
}

void TimeLineCtrl::SetTimeLineCamera() {
    if (cameraTrackOutput.empty() || Director->Binding(cameraTrackOutput)) return;
    if (auto driver = platform::CameraDriver::Main()) Director->Bind(cameraTrackOutput, driver->gameObject());
}

void TimeLineCtrl::PlayTimeLine() {
    SetTimeLineCamera(); // another scene may have brought another camera
    _updateTimer = 0;
    HasCalledScript = false;
    Director->time = 0;
    Director->Play();
}

void TimeLineCtrl::PauseTimeLine() { Director->Pause(); }

void TimeLineCtrl::ResumeTimeLine() {
    TimeLineManager::Instance().PauseHold.Release();
    Director->Resume();
}

void TimeLineCtrl::StopTimeLine() {
    Controls.Release();
    Director->Stop();
}

void TimeLineCtrl::UpdateTimeLine() {
    _updateTimer += platform::time::Delta();
    if (_updateTimer < _updateInterval) return;
    float passed = std::max(std::exchange(_updateTimer, 0.0f), _timeLineForwardInterval);
    // In small steps also after a long frame: a hint that stops time in their midst is to be seen before the next.
    int steps = platform::RoundToInt(passed / _timeLineForwardInterval);
    for (int i = 0; i < steps && Director && platform::time::Scale() > 0; ++i) {
        Director->time += passed / static_cast<float>(steps);
        Director->Evaluate();
    }
}

} // namespace Tessar
