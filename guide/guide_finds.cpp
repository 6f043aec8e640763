#include "guide/guide_finds.h"

#include "app/game.h"
#include "app/scene_main.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"

namespace Tessar {

void GuideToNewWeapon() {
    if (!Game::Instance().config.needGuide) return;
    auto& guide = GuideManager::Instance();
    if (!guide.GetGuideStepState(GuideStep::ChangeWeapon)) return guide.ShowGuide(GuideStep::ChangeWeapon);
    auto& city = SceneMain::Instance().GuideCityScene;
    if (guide.GetGuideStepState(GuideStep::ToOpenWorld) || !city || !city->transform()) return;
    auto gate = city->transform()->Find("OpenWorld/FollowPoint");
    if (!gate) return;
    Game::Instance().SetSublens(gate, [gate] {
        if (gate) GuideManager::Instance().ShowGuide(GuideStep::ToOpenWorld, gate->gameObject());
    });
}

} // namespace Tessar
