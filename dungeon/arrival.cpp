// How the hero arrives in a layer of a dungeon.

#include "app/arrival.h"

#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_helper.h"
#include "city/light_ctrl.h"
#include "dungeon/dungeon.h"
#include "net/proto/records_generated.h"
#include "ui/ui_main.h"
#include "ui/ui_mask.h"

namespace Tessar {

void TransitionHelper::CheckToBattle() {
    Arrival::NeedHero();
    OpenCity::LightCtrl::Instance().Switch(true);
    Arrival::OpenPanels({UI::MINI_MAP, UI::MAIN, UI::HUD, UI::HUD_TIP, UI::UIMASK});
    Arrival::With<UIMask>([](auto& mask) { mask.ShowDirecMask(true); });
    OpenCity::CityHelper::ShowWorldProgress(false);
    Arrival::UpdateQuitButton();
    TeleportToBattleScene();
    if (GameContext::curScene == SceneType::Copy) Arrival::ShowHero(); // else he goes on to the hall
}

void TransitionHelper::TeleportToBattleScene() {
    GameContext::curScene = SceneType::Copy;
    SceneMain::Instance().EnterNextLayer();
    if (!SceneMain::Instance().Dungeon->CurrentRoom) { // the stored run is damaged
        SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
        return ToHall();
    }
    SceneMain::Instance().Dungeon->CurrentLayer->OnEnter();
}

} // namespace Tessar
