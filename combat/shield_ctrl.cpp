#include "combat/shield_ctrl.h"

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
    if (FSM) FSM->OnUpdate();
    if (Owner->Type != Unit::TYPE_ENEMY || !Owner->IsAlive()) return;
    if (!_hud) _hud = UI::Panel<UIHUD>();
    if (_hud) _hud->UpdateMonsterEsPos(Owner->guid, Owner->transform()->position() + platform::Up * 2.0f);
}

} // namespace Tessar
