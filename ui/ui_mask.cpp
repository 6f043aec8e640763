#include "ui/ui_mask.h"

#include "app/config_data.h"
#include "app/game.h"
#include "app/game_context.h"
#include "foundation/timer.h"
#include "guide/guide_manager.h"
#include "platform/animation/animator.h"
#include "units/player.h"

namespace Tessar {

void UIMask::OnCreate() {
    animator = gameObject()->GetComponent<platform::Animator>();
    if (auto black = transform()->Find("BlackMask")) backGround = black->gameObject();
}

void UIMask::Open() {
    UIBehaviour::Open();
    hideMaskCallBack = closedAction = nullptr;
    bringsHero = true;
    ShowDirecMask(false);
    if (animator) animator->Play("ShowMask");
}

void UIMask::Close() {
    ShowDirecMask(false);
    UIBehaviour::Close();
}

void UIMask::ShowDirecMask(bool direcMask) {
    if (backGround) backGround->SetActive(direcMask);
}

void UIMask::SetHideMaskAction(platform::Action action) {
    platform::Ref<UIMask> self = this;
    hideMaskCallBack = [self, action] {
        if (action) action();
        if (!self) return;
        self->CloseMask();
        self->ShowDirecMask(false);
    };
}

void UIMask::ForgetActions() {
    SetHideMaskAction(nullptr);
    closedAction = nullptr;
    bringsHero = false;
}

void UIMask::ShowMaskEnd() {
    if (hideMaskCallBack) hideMaskCallBack();
}

void UIMask::CloseMask(platform::Action closed) {
    closedAction = std::move(closed);
    platform::Ref<UIMask> self = this;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, 0.2f, nullptr, false);
    timer->EndHandler = [self] {
        if (self && self->animator) self->animator->Play("HideMask");
    };
}

void UIMask::HideMask() {
    hideMaskCallBack = nullptr;
    gameObject()->SetActive(false);
    if (auto closed = std::exchange(closedAction, nullptr)) closed();

    if (!bringsHero) return;
    auto scene = GameContext::curScene;
    bool guiding =
        GameContext::game->config.needGuide && !GuideManager::Instance().GetGuideStepState(GuideStep::BackToHall);
    if (GameContext::hero && !guiding && (scene == SceneType::Copy || scene == SceneType::Hall))
        GameContext::hero->ShowPlayer(true);
}

} // namespace Tessar

RECORD(Tessar::UIMask)
