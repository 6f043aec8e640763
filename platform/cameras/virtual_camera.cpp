#include "platform/cameras/virtual_camera.h"

#include <cmath>

#include "platform/cameras/camera_list.h"
#include "platform/scene/object.h"

namespace platform {

void VirtualCamera::OnEnable() { CameraList<VirtualCamera>::Add(*this); }
void VirtualCamera::OnDisable() { CameraList<VirtualCamera>::Remove(*this); }

void VirtualCamera::Move(float seconds, bool atOnce) {
    constexpr float NearlyThere = 4.6f; // after this many time constants 1 % of the way is left
    auto place = transform();
    auto goal = place->position();
    if (follow) {
        goal = follow->position() + followOffset;
        float part = atOnce || damping <= 0 ? 1 : 1 - std::exp(-NearlyThere * seconds / damping);
        place->SetPosition(Lerp(place->position(), goal, part));
    }
    // Seen from the goal, so that lagging behind doesn't turn the picture.
    if (lookAt) place->SetForward(lookAt->position() - goal);
}

} // namespace platform

RECORD(platform::VirtualCamera)
