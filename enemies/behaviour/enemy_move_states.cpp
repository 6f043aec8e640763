/*
 * Turns the chosen way of moving into calls on the enemy and into the animator's "Speed": 0
 * stands, 1 walks and -1 walks backwards. The states that start navigation or free movement end it
 * again in OnExit, so the next state doesn't inherit it.
 */
#include "enemies/behaviour/enemy_move_states.h"

#include "app/game.h"
#include "app/game_context.h"
#include "enemies/enemy.h"
#include "units/player.h"

namespace Tessar::FSM::Enemy {

void Stand::OnEnter() {
    UnitState::OnEnter();
    Owner->SetAniFloat("Speed", 0);
    Owner->MoveInDirection(platform::Vector3(0));
}

void MoveSubSM::OnUpdate() {
    UnitFSM::OnUpdate();
    // Comes after the update of the inner state, so it works with what that state has just set.
    Owner->OnMove();
}

void NavMove::OnEnter() {
    UnitState::OnEnter();
    Owner->StartNav();
    Owner->SetAniFloat("Speed", 1);
}

void NavMove::OnUpdate() {
    UnitState::OnUpdate();
    Owner->SetNavTarget();
}

void NavMove::OnExit() {
    Owner->StopNav();
    Owner->SetAniFloat("Speed", 0);
    UnitState::OnExit();
}

void FreeMove::OnEnter() {
    UnitState::OnEnter();
    Owner->EnterFreeMove();
}

void FreeMove::OnUpdate() {
    UnitState::OnUpdate();
    Owner->UpdateFreeMove();
}

void FreeMove::OnExit() {
    Owner->ExitFreeMove();
    UnitState::OnExit();
}

void SpecifyMove::OnEnter() {
    UnitState::OnEnter();
    Owner->StopNav();
    Owner->SetAniFloat("Speed", Owner->BackDirection() ? -1.0f : 1.0f);
}

void SpecifyMove::OnUpdate() {
    UnitState::OnUpdate();
    auto back = Owner->BackDirection();
    // Without a direction to back off in, whoever asked for this state does the moving.
    if (!back) return;
    float distance = platform::Distance(Owner->transform()->position(), GameContext::hero->transform()->position());
    // Measured to the hero, whatever the enemy's target is. It is checked each frame, so the enemy
    // backs off again when the hero comes closer.
    bool farEnough = distance >= GameContext::game->config.openCityConfig.cityBackDistance;
    Owner->SetAniFloat("Speed", farEnough ? 0.0f : -1.0f);
    Owner->MoveInDirection(farEnough ? platform::Vector3(0) : *back);
}

void SpecifyMove::OnExit() {
    Owner->SetAniFloat("Speed", 0);
    UnitState::OnExit();
}

} // namespace Tessar::FSM::Enemy
