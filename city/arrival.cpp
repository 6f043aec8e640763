// How the hero arrives in the city.

#include "app/arrival.h"

#include "app/game_context.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "city/light_ctrl.h"
#include "platform/render/render.h"
#include "platform/render/renderer.h"
#include "ui/ui_main.h"
#include "ui/ui_mask.h"
#include "units/player.h"
#include "units/walk.h"

namespace Tessar {

using OpenCity::CityAreaBlockManager;

// A picture is drawn when it is first looked at, which takes up to 0.15 s. Those that he only comes to later, such as
// the paving of other streets and what sunken houses show, would halt him on his way.
static void DrawPictures(const CityAreaBlockManager& city) {
    if (!platform::render::Active() || !city.Data) return;
    for (int i = 0; i < static_cast<int>(city.Data->AreaBlocks.size()); ++i)
        if (auto block = city.GetAreaBlockEntity(i))
            for (auto& renderer : block->gameObject()->GetComponentsInChildren<platform::Renderer>(true))
                for (auto& material : renderer->materials)
                    if (material) material->Look();
}

void Arrival::AtCity() {
    auto previous = GameContext::curScene;
    TransitionHelper::LeaveDungeon();
    TransitionHelper::ClearAll();
    SceneMain::Instance().ClearDungeon();
    NeedHero();
    OpenPanels({UI::MINI_MAP, UI::MAIN, UI::HUD});
    With<UIMain>([](auto& main) { main.ShowHomeBtn(true); });
    UpdateQuitButton();

    auto hero = GameContext::hero;
    auto& city = CityAreaBlockManager::Instance();
    if (hero) hero->gameObject()->SetActive(false);
    OpenCity::LightCtrl::Instance().Switch();
    if (hero && city.Data) hero->transform()->SetPosition(city.Data->position);
    city.GenInitialAreaBlockEntity();
    if (hero) // streets may have changed since he was there
        if (auto free = Walk::FreePlaceNear(hero->transform()->position())) hero->transform()->SetPosition(*free);
    OpenCity::CityHelper::ShowWorldProgress(true);
    GameContext::SetCurState(SceneType::City);

    if (UI::IsOpened(UI::UIMASK)) {
        With<UIMask>([](auto& mask) { mask.CloseMask(&ShowHero); });
    } else if (previous > SceneType::Hall) {
        ShowHero();
    } else if (hero) {
        hero->HidePlayer(false);
        hero->CityBornPlayer();
    }
    city.SetCityEnvLight();
    DrawPictures(city);
}

} // namespace Tessar
