#include "ui/ui_mask.h"

#include "app/config_data.h"
#include "app/game.h"
#include "app/game_context.h"
#include "foundation/timer.h"
#include "platform/animation/animator.h"

namespace Tessar {

void UIMask::OnCreate() {
    animator = gameObject()->GetComponent<platform::Animator>();
    if (auto black = transform()->Find("BlackMask")) backGround = black->gameObject();
}

void UIMask::Open() {
    UIBehaviour::Open();
    hideMaskCallBack = nullptr;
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

void UIMask::ShowMaskEnd() {
    if (hideMaskCallBack) hideMaskCallBack();
}

void UIMask::CloseMask() {
    platform::Ref<UIMask> self = this;
    auto timer = Util::TimerManager::Instance().Create(Util::Timer::DEC, 0.2f, nullptr, false);
    timer->EndHandler = [self] {
        if (self && self->animator) self->animator->Play("HideMask");
    };
}

void UIMask::HideMask() {
    hideMaskCallBack = nullptr;
    gameObject()->SetActive(false);
}

} // namespace Tessar

RECORD(Tessar::UIMask)
