/*
 * Leads the mask through covering and uncovering, driven by the ends of two animations. Open plays
 * the first, whose end calls ShowMaskEnd; if uncovering is wanted by then, the actions in _covered
 * run and CloseMask starts a short timer. The timer plays the second animation, and at its end
 * HideMask runs what waits in _gone and may show the hero. Opening anew stops the timer but keeps
 * both lists, whereas Close and ForgetActions drop them.
 */
#include "ui/ui_mask.h"

#include "app/config_data.h"
#include "app/game.h"
#include "app/game_context.h"
#include "foundation/timer.h"
#include "guide/guide_manager.h"
#include "platform/animation/animator.h"
#include "platform/core/log.h"
#include "units/player.h"

namespace Tessar {

void UIMask::OnCreate() {
    animator = gameObject()->GetComponent<platform::Animator>();
    if (auto black = transform()->Find("BlackMask")) backGround = black->gameObject();
}

void UIMask::Open() {
    UIBehaviour::Open();
    // Just the first Open of a change resets bringsHero. A later one leaves a false that was set
    // meanwhile.
    if (!std::exchange(_busy, true)) bringsHero = true;
    // Takes back an earlier wish to uncover, so SetHideMaskAction has to be called after Open.
    _uncovers = false;
    if (_closing) _closing->Stop();
    ShowDirecMask(false);
    if (animator) animator->Play("ShowMask");
}

void UIMask::Close() {
    _covered.clear();
    _gone.clear();
    _busy = false;
    ShowDirecMask(false);
    UIBehaviour::Close();
}

void UIMask::ShowDirecMask(bool direcMask) {
    if (backGround) backGround->SetActive(direcMask);
}

void UIMask::SetHideMaskAction(platform::Action action) {
    if (action) _covered.push_back(std::move(action));
    _uncovers = true;
}

void UIMask::ForgetActions() {
    _covered.clear();
    _gone.clear();
    _busy = bringsHero = false;
    _uncovers = true;
}

void UIMask::RunAll(std::vector<platform::Action>& actions) {
    // The list is emptied before the first action runs. What an action adds waits for the next
    // round and does not disturb this loop.
    for (auto& action : std::exchange(actions, {})) platform::Guarded("mask", action);
}

void UIMask::ShowMaskEnd() {
    if (!std::exchange(_uncovers, false)) return;
    platform::Ref<UIMask> self = this;
    RunAll(_covered);
    // One of the actions may have destroyed the mask.
    if (!self) return;
    CloseMask();
    ShowDirecMask(false);
}

void UIMask::CloseMask(platform::Action closed) {
    if (closed) _gone.push_back(std::move(closed));
    if (_closing) _closing->Stop();
    platform::Ref<UIMask> self = this;
    _closing = Util::TimerManager::Instance().Create(Util::Timer::DEC, 0.2f, nullptr, true);
    _closing->EndHandler = [self] {
        if (self && self->animator) self->animator->Play("HideMask");
    };
}

void UIMask::HideMask() {
    // Flags and visibility change before the actions run: if one of them opens the mask again,
    // that must not be undone afterwards.
    _busy = _uncovers = false;
    gameObject()->SetActive(false);
    RunAll(_covered); // it was closed before it had covered
    RunAll(_gone);

    if (!bringsHero) return;
    auto scene = GameContext::curScene;
    bool guiding =
        GameContext::game->config.needGuide && !GuideManager::Instance().GetGuideStepState(GuideStep::BackToHall);
    if (GameContext::hero && !guiding && (scene == SceneType::Copy || scene == SceneType::Hall))
        GameContext::hero->ShowPlayer(true);
}

} // namespace Tessar

RECORD(Tessar::UIMask)
