/*
 * Each frame a stand measures its distance to the hero and turns it into calls of OnNearPlayer and
 * OnFarawayPlayer, which the derived stands override. One of them offers an action on the main
 * panel that swaps the hero's character; the other plays its opening once and then stops looking.
 * A swap leaves the old character on a new stand where the hero was and switches the used one off.
 * Who is being played is read from config.curPlayerIndex, at the start as well as in a swap.
 */
#include "hall/select_player_model.h"

#include <utility>

#include "app/game.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "hall/hall.h"
#include "platform/animation/animator.h"
#include "services/setting_ctrl.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "ui/ui_main.h"
#include "units/player.h"

namespace Tessar {

platform::Ref<UIMain> SelectPlayerModel::uiMain() {
    if (!_uiMain) _uiMain = UI::Panel<UIMain>();
    return _uiMain;
}

platform::Ref<UIHUD> SelectPlayerModel::uiHud() {
    if (!_uiHud) _uiHud = UI::Panel<UIHUD>();
    return _uiHud;
}

void SelectPlayerModel::OnFrame() {
    // The panels are asked for again in each frame until they exist, so a stand may be there
    // before the UI is.
    if (!uiMain() || !uiHud() || !GameContext::hero || _hasChecked) return;
    float distance = glm::distance(transform()->position(), GameContext::hero->transform()->position());
    // The border counts as near: with a range of 1.5, a distance of 1.5 is near and 1.6 is far.
    // _overDistance starts as true, so a hero who was never near isn't reported as leaving.
    if (distance <= _checkRange) {
        _overDistance = false;
        OnNearPlayer();
    } else if (!_overDistance) {
        _overDistance = true;
        OnFarawayPlayer();
    }
}

void SelectPlayerModel::OnDisable() {
    // A stand that goes while the hero is near still has to take its action back, or the panel
    // would keep one that leads to a stand out of use. The exchange makes a second call do
    // nothing.
    if (!std::exchange(_overDistance, true)) OnFarawayPlayer();
}

namespace {

// Character 2 gives Prefabs/Char/Char_02.prefab. Without a hall the stand gets no parent, and
// without the prefab nothing is placed.
void PlaceStand(int character, platform::Vector3 place, platform::Vector3 angles) {
    auto& hall = SceneMain::Instance().Hall;
    auto path = "Prefabs/Char/Char_0" + std::to_string(character) + ".prefab";
    auto stand = ResourceManager::Instance().Instantiate(path, hall ? hall->transform() : nullptr);
    if (!stand) return;
    stand->transform()->SetPosition(place);
    stand->transform()->SetEulerAngles(angles);
    stand->AddComponent<SpacePlayerModel>()->SetIndex(character);
}

} // namespace

// When the hero comes back as the character that belongs here, the first one waits in its place.
void SpacePlayerModel::OnStart() {
    constexpr int First = 1;
    // With 2 as the current character, the stand of 2 makes way for one of character 1, while the
    // stands of 1 and 3 stay as they are.
    if (playerIndex == First || playerIndex != GameContext::game->config.curPlayerIndex) return;
    PlaceStand(First, transform()->position(), transform()->eulerAngles());
    gameObject()->SetActive(false);
}

void SpacePlayerModel::OnNearPlayer() {
    if (uiMain()) uiMain()->SetHandleAction(HandleType::SpacePlayer, {this, &SpacePlayerModel::SelectPerson});
}

void SpacePlayerModel::OnFarawayPlayer() {
    if (uiMain()) uiMain()->SetHandleAction(HandleType::SpacePlayer, nullptr);
}

void SpacePlayerModel::SelectPerson() {
    auto& current = GameContext::game->config.curPlayerIndex;
    // A copy, because `current` refers to the config itself: in a change from 1 to 2 it reads 2
    // after ChangeCharModel, and the 1 is still needed for the new stand.
    int old = current;
    if (playerIndex == old) return;
    auto hero = GameContext::hero;
    // Taken before the hero moves to this stand, as the old character goes to where he stood.
    auto place = hero->transform()->position();
    hero->ChangeCharModel(playerIndex);
    if (current != playerIndex) return; // there is no such character
    SettingCtrl::Instance().Change(SettingCtrl::Character, playerIndex);
    hero->transform()->SetPosition(transform()->position());
    PlaceStand(old, place, {0, 0, 0});
    gameObject()->SetActive(false);
}

void SelectPlayerSolider::SetIndex(int index) {
    playerIndex = index;
    if (_selectSoliderObj) _selectSoliderObj->SetActive(false);
    _animator = gameObject()->GetComponent<platform::Animator>();
    _checkRange = 3;
}

// When the hero comes as the character that belongs here, nobody waits in it.
void SelectPlayerSolider::OnStart() {
    // Called with the number that is already set, for the rest of what it does: OnNearPlayer needs
    // the animator that it fetches.
    SetIndex(playerIndex);
    if (playerIndex == GameContext::game->config.curPlayerIndex) OnNearPlayer();
}

void SelectPlayerSolider::OnNearPlayer() {
    // From here on OnFrame returns early, so the opening isn't started anew in each near frame.
    _hasChecked = true;
    if (_animator) _animator->Play("Open");
}

void SelectPlayerSolider::SoliderOut() {
    for (auto& mesh : _soliderMeshes)
        if (mesh) mesh->SetActive(false);
    if (!_selectSoliderObj) return;
    _selectSoliderObj->SetActive(true);
    if (auto stand = _selectSoliderObj->GetComponent<SpacePlayerModel>()) stand->SetIndex(2);
}

} // namespace Tessar

RECORD(Tessar::SelectPlayerModel)
RECORD(Tessar::SpacePlayerModel)
RECORD(Tessar::SelectPlayerSolider)
