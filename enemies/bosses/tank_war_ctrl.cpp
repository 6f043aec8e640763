/*
 * Sets the hero up for the tank battle: start point, heading, visibility, carrier and camera
 * offset, in one call that does nothing without a hero.
 */
#include "enemies/bosses/tank_war_ctrl.h"

#include "app/camera_controller.h"
#include "app/game_context.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar::TankWar {

void TankWarCtrl::InitTankWar() {
    auto hero = GameContext::hero;
    if (!hero) return;
    // Without an arena or this point in it he stays where he is.
    if (auto point = sceneObj ? sceneObj->transform()->Find("Points/Player/PlayerBorth") : nullptr)
        hero->transform()->SetPosition(point->position());
    hero->transform()->SetEulerAngles({0, 0, 0});
    hero->ShowPlayer(true);
    constexpr int TankId = 1001;
    Carrier::CarrierCtrl::Instance().EquipCarrier(TankId, -1);
    if (GameContext::cameraCtrl) GameContext::cameraCtrl->MainVirtualCamera->followOffset = {0, 22.3f, -20};
}

} // namespace Tessar::TankWar

RECORD(Tessar::TankWar::TankWarCtrl)
