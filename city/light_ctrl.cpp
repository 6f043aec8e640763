/*
 * Remembers the surroundings, ambient colour and sun of the scene that is current at Init, and
 * Switch puts them back whatever its argument. Init has to come first, or Switch writes default
 * values into the scene.
 */
#include "city/light_ctrl.h"

#include "app/game_context.h"
#include "platform/scene/scene.h"
#include "units/player.h"

namespace Tessar::OpenCity {

void LightCtrl::Init() {
    _normal = platform::scenes::Current().surroundings;
    normalEnvColor = _normal.ambientColor;
    mainLight = platform::scenes::FindActive("Other_spotlight1");
}

void LightCtrl::Switch(bool) {
    if (mainLight) mainLight->SetActive(true);
    if (GameContext::hero) GameContext::hero->HidePlayerLight();
    auto& surroundings = platform::scenes::Current().surroundings;
    surroundings = _normal;
    surroundings.ambientColor = normalEnvColor;
}

} // namespace Tessar::OpenCity
