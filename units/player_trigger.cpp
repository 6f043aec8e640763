/*
 * Filters colliders through GameUtil::CheckPlayer and runs the bound actions. CheckCondition
 * guards entering only, so PlayerExitAction can run without PlayerEnterAction before it and must
 * cope with that.
 */
#include "units/player_trigger.h"

#include "units/game_util.h"

namespace Tessar {

void PlayerTrigger::OnPlayerEnter() {
    if (PlayerEnterAction) PlayerEnterAction();
}

void PlayerTrigger::OnPlayerExit() {
    if (PlayerExitAction) PlayerExitAction();
}

void PlayerTrigger::OnTriggerEnter(platform::Ref<platform::Collider> other) {
    if (GameUtil::CheckPlayer(other, false) && CheckCondition()) OnPlayerEnter();
}

void PlayerTrigger::OnTriggerExit(platform::Ref<platform::Collider> other) {
    if (GameUtil::CheckPlayer(other, false)) OnPlayerExit();
}

void PlayerTrigger::OnDisable() { OnPlayerExit(); }

} // namespace Tessar

RECORD(Tessar::PlayerTrigger)
