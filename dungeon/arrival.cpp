// How the hero arrives in a layer of a dungeon.

#include "app/arrival.h"

#include "app/game_context.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_helper.h"
#include "city/light_ctrl.h"
#include "dungeon/dungeon.h"
#include "ui/ui_mask.h"

namespace Tessar {

void TransitionHelper::CheckToBattle() {
    Arrival::NeedHero();
    OpenCity::LightCtrl::Instance().Switch(true);
    Arrival::OpenPanels({UI::MINI_MAP, UI::MAIN, UI::HUD, UI::HUD_TIP, UI::UIMASK});
    Arrival::With<UIMask>(UI::UIMASK, [](auto& mask) { mask.ShowDirecMask(true); });
    OpenCity::CityHelper::ShowWorldProgress(false);
    Arrival::UpdateQuitButton();
    TeleportToBattleScene();
    Arrival::ShowHero();
}

void TransitionHelper::TeleportToBattleScene() {
    GameContext::curScene = SceneType::Copy;
    SceneMain::Instance().EnterNextLayer();
    if (UI::IsOpened(UI::UIMASK)) Arrival::With<UIMask>(UI::UIMASK, [](auto& mask) { mask.CloseMask(); });
    else Arrival::ShowHero();
    SceneMain::Instance().Dungeon->CurrentLayer->OnEnter();
}

} // namespace Tessar
