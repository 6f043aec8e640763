/*
 * Puts a display tank into the scene and gives it a trigger zone. Through the handle's action it
 * asks the player whether to enter the tank battle, and takes him there on consent.
 */
#include "enemies/tank_war/entrace_tank.h"

#include "app/transition_helper.h"
#include "platform/physics/collider.h"
#include "ui/ui_dialog.h"
#include "units/carrier.h"

namespace Tessar::TankWar {

EntraceTank::EntraceTank() = default;
EntraceTank::~EntraceTank() = default;

void EntraceTank::OnCreate() {
    HandleType = HandleType::TankWar;
    HandleAction = {this, &EntraceTank::Ask};
    _shown = std::make_unique<Carrier::Carrier>(entranceTankId, -1);
    _shown->CarrierVO.transform->SetParent(transform(), false);
    auto zone = gameObject()->AddComponent<platform::SphereCollider>();
    zone->radius = 2;
    zone->isTrigger = true;
    auto body = gameObject()->AddComponent<platform::BoxCollider>();
    // The centre lies at half the height, so the box stands on the ground. Its corners are about
    // 1.84 from the middle, just within the zone's radius of 2.
    body->size = {2.6f, 2.6f, 2.6f};
    body->center = {0, 1.3f, 0};
}

void EntraceTank::Ask() {
    UIDialog::Show(
        "是否进入坦克大战副本", [id = entranceTankId] { TransitionHelper::ToTankWar(id); }, {}, true);
}

} // namespace Tessar::TankWar

RECORD(Tessar::TankWar::EntraceTank)
