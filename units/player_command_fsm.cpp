/*
 * Turns the press and release of one button into either an attack, renewed on each update while
 * the button is down, or a single action of the main screen. CheckTransition chooses between them
 * by whether the screen has an action to offer and whether the hero listens to input at all.
 */
#include "app/camera_controller.h"
#include "app/game_context.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/player.h"
#include "units/player_fsm.h"
#include "units/player_state.h"

namespace Tessar::FSM::Player {

using Command = UnitState<Tessar::Player>;

struct CommandAttack : Command {
    void OnUpdate() override {
        Command::OnUpdate();
        Owner->InputAttackDown(); // again and again while the button is held
    }
    // Runs as well when an action turns up or input is taken away in mid-press, so the hero is
    // told of a release even though the button may still be down.
    void OnExit() override {
        Command::OnExit();
        if (GameContext::cameraCtrl) GameContext::cameraCtrl->SetFile(Owner->cameraFieldView);
        Owner->InputAttackRelase();
    }
};

struct CommandHandle : Command {
    void OnEnter() override {
        Command::OnEnter();
        if (auto main = UI::Panel<UIMain>()) main->DoHandleAction();
    }
};

namespace {

bool CheckTransition(const Tessar::Player& hero, int to) {
    if (to == PlayerState::CommandNone) return !hero.EnableInput();
    auto main = UI::Panel<UIMain>();
    return hero.EnableInput() && main && main->HaveHandleAction() == (to == PlayerState::CommandHandle);
}

} // namespace

void PlayerCommandFSM::Init(FSMCtrl* ctrl) {
    UnitFSM::Init(ctrl);
    auto* none = AddState<None>(PlayerState::CommandNone);
    auto* attack = AddState<CommandAttack>(PlayerState::CommandAttack);
    auto* handle = AddState<CommandHandle>(PlayerState::CommandHandle);
    DefaultState(none);

    auto hero = Owner;
    ConditionPtr check = ConditionFunc([hero](const Transition& way) { return CheckTransition(*hero, way.To->Id); });
    ConditionTrigger down(ctrl->MakeTrigger(PlayerFSMParam::CommandDown));
    ConditionTrigger up(ctrl->MakeTrigger(PlayerFSMParam::CommandUp));
    ConditionPtr begin = ConditionAnd{down, check};

    none->MakeTransition(PlayerState::CommandAttack)->Condition = begin;
    none->MakeTransition(PlayerState::CommandHandle)->Condition = begin;
    // For this target `check` is true as soon as the hero stops listening.
    attack->MakeTransition(PlayerState::CommandNone)->Condition = ConditionOr{up, check};
    attack->MakeTransition(PlayerState::CommandHandle)->Condition = check;
    // Only letting go leads out, so a button held on neither repeats the action nor slides into an
    // attack.
    handle->MakeTransition(PlayerState::CommandNone)->Condition = up;
}

} // namespace Tessar::FSM::Player
