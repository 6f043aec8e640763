#include "enemies/tank_war/entrace_tank.h"

#include "app/transition_helper.h"
#include "foundation/game_const.h"
#include "platform/core/time.h"
#include "platform/physics/collider.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"
#include "units/carrier.h"

namespace Tessar::TankWar {
namespace {

void Offer(platform::Action action) {
    if (auto main = UI::GetBehaviour<UIMain>(UI::MAIN)) main->SetHandleAction(HandleType::TankWar, std::move(action));
}

} // namespace

EntraceTank::EntraceTank() = default;
EntraceTank::~EntraceTank() = default;

void EntraceTank::OnCreate() {
    _shown = std::make_unique<Carrier::Carrier>(entranceTankId, -1);
    _shown->CarrierVO.transform->SetParent(transform(), false);
    auto zone = gameObject()->AddComponent<platform::SphereCollider>();
    zone->radius = 2;
    zone->isTrigger = true;
    auto body = gameObject()->AddComponent<platform::BoxCollider>();
    body->size = {2.6f, 2.6f, 2.6f};
    body->center = {0, 1.3f, 0};
}

void EntraceTank::OnTriggerEnter(platform::Ref<platform::Collider> other) {
    if (other->gameObject()->tag() == GameTag::Player) Offer({this, &EntraceTank::Ask});
}

void EntraceTank::OnTriggerExit(platform::Ref<platform::Collider> other) {
    if (other->gameObject()->tag() == GameTag::Player) Offer(nullptr);
}

void EntraceTank::OnDisable() { Offer(nullptr); }

void EntraceTank::Ask() {
    platform::time::SetScale(0);
    auto goOn = [] { platform::time::SetScale(1); };
    int id = entranceTankId;
    UIDialog::Show("是否进入坦克大战副本", [=] {
        goOn();
        Offer(nullptr);
        TransitionHelper::ToTankWar(id);
    }, goOn, true);
}

} // namespace Tessar::TankWar

RECORD(Tessar::TankWar::EntraceTank)
