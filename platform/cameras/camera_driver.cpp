/*
 * Once a frame, each enabled driver picks the active virtual camera of highest priority, moves it
 * and copies its view to the driver's own object and the Camera there. When the pick changes, the
 * view blends from the picture last shown to the new camera's. Cut shows the live camera at once
 * and drops the blend.
 */
#include "platform/cameras/camera_driver.h"

#include <glm/common.hpp>

#include "platform/cameras/camera_list.h"
#include "platform/cameras/camera_noise.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/core/time.h"
#include "platform/render/camera.h"
#include "platform/scene/object.h"

namespace platform {

Ref<CameraDriver> CameraDriver::Main() {
    auto camera = Camera::Main();
    return camera ? camera->gameObject()->GetComponent<CameraDriver>() : nullptr;
}

void CameraDriver::OnEnable() { CameraList<CameraDriver>::Add(*this); }

void CameraDriver::OnDisable() {
    CameraList<CameraDriver>::Remove(*this);
    live_ = nullptr;
    started_ = false;
}

VirtualCamera* CameraDriver::Best() {
    VirtualCamera* best = nullptr;
    for (auto* camera : CameraList<VirtualCamera>::all) // equals: the last one activated
        if (!best || camera->priority >= best->priority) best = camera;
    return best;
}

// Not left to the next update: by then the game may want to glide on from here, or time may stand still.
void CameraDriver::Cut() {
    if (!live_ || !live_->ActiveAndEnabled()) live_ = Best();
    if (!live_) return;
    blended_ = blendLength_ = 0;
    started_ = true;
    live_->Move(0, true);
    Show(ViewOf(*live_));
}

void CameraDriver::Update() {
    auto* best = Best();
    bool changed = live_ != best;
    live_ = best;
    if (!best) return;

    if (changed) {
        // Starts from the picture shown, not from the old camera, so that a change in the middle
        // of a blend doesn't jump.
        from_ = shown_;
        blended_ = 0;
        // The first picture after enabling cuts, as there is nothing to blend from. Later a
        // camera's blendTime of -1 takes the driver's, and 0 cuts.
        blendLength_ = !started_ ? 0 : best->blendTime >= 0 ? best->blendTime : blendTime;
        started_ = true;
    }
    best->Move(time::Delta(), changed);
    View view = ViewOf(*best);

    if (blended_ < blendLength_) {
        // The frame of the change still shows the old picture (t = 0). One second into a blend of
        // two, t is 0.5.
        if (!changed) blended_ += time::Delta();
        float t = glm::smoothstep(0.0f, blendLength_, blended_);
        view = {Lerp(from_.position, view.position, t), SlerpRotation(from_.rotation, view.rotation, t),
                Lerp(from_.fieldOfView, view.fieldOfView, t)};
    }
    Show(view);
}

CameraDriver::View CameraDriver::ViewOf(const VirtualCamera& camera) {
    return {camera.transform()->position(), camera.transform()->rotation(), camera.fieldOfView};
}

void CameraDriver::Show(const View& view) {
    shown_ = view;
    auto place = transform();
    place->SetPosition(view.position);
    place->SetRotation(view.rotation);
    if (auto camera = gameObject()->GetComponent<Camera>()) camera->fieldOfView = view.fieldOfView;
    // Position and rotation were set afresh above, so the shake doesn't add up from frame to
    // frame.
    if (auto noise = live_->gameObject()->GetComponent<CameraNoise>(); noise && noise->ActiveAndEnabled()) {
        auto shake = noise->At(time::Exact());
        place->Translate(shake.position);
        place->Rotate(shake.rotation);
    }
}

void UpdateCameras() {
    for (auto* driver : CameraList<CameraDriver>::all) driver->Update();
}

} // namespace platform

RECORD(platform::CameraDriver)
