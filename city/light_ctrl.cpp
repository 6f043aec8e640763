#include "city/light_ctrl.h"

#include "app/game_context.h"
#include "platform/scene/scene.h"
#include "units/player.h"

namespace Tessar::OpenCity {

void LightCtrl::Init() {
    normalEnvColor = platform::scenes::Current().surroundings.ambientColor;
    mainLight = platform::scenes::FindActive("Other_spotlight1");
}

void LightCtrl::Switch(bool) {
    if (mainLight) mainLight->SetActive(true);
    if (GameContext::hero) GameContext::hero->HidePlayerLight();
    platform::scenes::Current().surroundings.ambientColor = normalEnvColor;
}

} // namespace Tessar::OpenCity
