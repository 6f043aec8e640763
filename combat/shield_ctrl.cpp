/*
 * Ticks the state machine that refills a shield and, for enemies, keeps the bar in the HUD in step
 * with it. Init has to run before there is anything to tick.
 */
#include "combat/shield_ctrl.h"

#include "combat/property.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "units/shield_fsm.h"
#include "units/unit.h"

namespace Tessar {

ShieldCtrl::ShieldCtrl(platform::Ref<Unit> owner) : Owner(owner) {}
ShieldCtrl::~ShieldCtrl() = default;

void ShieldCtrl::Init() {
    FSM = std::make_unique<Tessar::FSM::FSMCtrl>();
    FSM->SetLayerFSM(0, platform::Make<Tessar::FSM::Player::ShieldFSM>(0, Owner));
    FSM->Start();
}

void ShieldCtrl::DoUpdate() {
    bool isEnemy = Owner->Type == Unit::TYPE_ENEMY;
    // This returns ahead of the state machine, so the shield of a dead or inactive enemy doesn't
    // refill either.
    if (isEnemy && !(Owner->IsAlive() && Owner->gameObject()->activeInHierarchy())) return HideBar();
    if (FSM) FSM->OnUpdate();
    if (!isEnemy) return;
    if (!_hud) _hud = UI::Panel<UIHUD>();
    auto above = Owner->transform()->position() + platform::Up * 2.0f;
    if (_hud) _hud->ShowMonsterEs(Owner->guid, true, above, Owner->propertyMgr->UnitProperty.es, Owner->EsMax());
}

void ShieldCtrl::HideBar() {
    if (_hud) _hud->ShowMonsterEs(Owner->guid, false, {}, 0, 1);
}

} // namespace Tessar
