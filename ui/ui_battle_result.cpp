/*
 * Plays the victory banner and closes it again. With an Animator no timer runs and closing is left
 * to AnimationEnd; without one a routine calls that after two seconds.
 */
#include "ui/ui_battle_result.h"

#include "platform/animation/animator.h"
#include "platform/scene/object.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

platform::Routine CloseLater(platform::Ref<UIBattleResult> panel) {
    co_await platform::Seconds{2};
    panel->AnimationEnd();
}

} // namespace

void UIBattleResult::ShowComplete(bool) {
    if (auto animator = gameObject()->GetComponent<platform::Animator>()) {
        auto state = animator->CurrentState();
        if (!state.empty()) animator->Play(state);
        return;
    }
    // A second victory within the two seconds starts the wait anew instead of being cut short by
    // the first.
    StopRoutine(_closing);
    _closing = StartRoutine(CloseLater(this));
}

void UIBattleResult::AnimationEnd() { UI::Close(UI::BattleResult); }
void UIBattleResult::OnDisable() { StopRoutine(_closing); }

} // namespace Tessar

RECORD(Tessar::UIBattleResult)
