/*
 * Points the hall's cameras at the hero and finds the place where he arrives.
 */
#include "app/hall.h"

#include "app/game_context.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/scene/scene.h"
#include "units/player.h"

namespace Tessar {

void Hall::Init() {
    CameraRig = platform::scenes::FindActive("CM_Hall");
    if (CameraRig && GameContext::hero)
        for (auto& camera : CameraRig->GetComponentsInChildren<platform::VirtualCamera>(true))
            camera->follow = camera->lookAt = GameContext::hero->transform();
    // Without this child the place stays at the origin, {0, 0, 0}.
    if (auto point = transform()->Find("BorthPoint")) BirthPosition = point->position();
}

} // namespace Tessar
