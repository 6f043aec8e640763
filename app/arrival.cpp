/*
 * Prepares a newly loaded scene: clears what the last one left open or held, then places the hero,
 * the camera view and the black mask. The steps are stateless and work on GameContext and the UI.
 * Those that touch the hero skip a missing one, so NeedHero has to come first where he must exist.
 */
#include "app/arrival.h"

#include "app/camera_controller.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/holds.h"
#include "foundation/input_ctrl.h"
#include "services/mail_ctrl.h"
#include "ui/ui_main.h"
#include "ui/ui_main_func.h"
#include "ui/ui_mask.h"
#include "units/player.h"

namespace Tessar {

using platform::Vector3;

void Arrival::BeginAfresh() {
    With<UIMain>([](auto& main) { main.EnableTouchMask(false); });
    InputCtrl::Instance().FixDirection = false;
    UI::ClosePages();
    MailCtrl::Instance().ForgetRequests();                              // a page on its way would open here
    for (auto* held : {&Holds::time, &Holds::controls}) held->EndAll(); // a hint may have come along
}

void Arrival::OpenPanels(std::initializer_list<const char*> names) {
    for (auto* name : names) UI::Open(name);
}

void Arrival::UpdateQuitButton() {
    if (UI::IsOpened(UI::MainFunc)) With<UIMainFunc>([](auto& menu) { menu.UpdateQuitBtn(); });
}

// Sets the hero's own field of view along with the camera's, so that the two agree; either may be
// missing.
static void UseView(int degrees) {
    if (GameContext::hero) GameContext::hero->cameraFieldView = degrees;
    if (GameContext::cameraCtrl) GameContext::cameraCtrl->SetFile(degrees);
}

void Arrival::UseNormalView() { UseView(GameContext::game->config.camearView.Normal); }
void Arrival::UseBossView() { UseView(GameContext::game->config.camearView.Boss); }

void Arrival::NeedHero() {
    GameContext::game->TryToCreateHero(Vector3(0));
    GameContext::game->InitCamera();
}

void Arrival::PutHiddenHero(Vector3 place) {
    if (!GameContext::hero) return;
    GameContext::hero->HidePlayer(false);
    UseNormalView();
    GameContext::hero->transform()->SetPosition(place);
}

// The mask is opened first because With does nothing for a panel that hasn't been made.
void Arrival::OpenBlackMask(platform::Action whenCovered) {
    UI::OpenMask(std::move(whenCovered));
    With<UIMask>([](auto& mask) { mask.ShowDirecMask(true); });
}

void Arrival::ShowHero() {
    if (GameContext::hero) GameContext::hero->ShowPlayer(true);
}

} // namespace Tessar
