/*
 * Turns finds in the tutorial into hints. A drop is made at once, and a delayed coroutine shows
 * its hint if the thing still exists and the step isn't done. A new weapon leads to the hint about
 * changing weapons, or else to the gate of the open world.
 */
#include "guide/guide_finds.h"

#include "app/data/data_loader.h"
#include "app/game.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/weapons/weapon_ctrl.h"
#include "dungeon/drop_manager.h"
#include "enemies/enemy_manager.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "units/player.h"

namespace Tessar {

namespace {

// The drop may vanish during the wait, so it is tested afterwards. It is handed to the DropManager
// even when the hint is no longer needed.
platform::Routine HintAt(platform::Ref<DropObject> drop, GuideStep step, float seconds) {
    co_await platform::Seconds{seconds};
    if (!drop || !drop->gameObject()) co_return;
    auto& guide = GuideManager::Instance();
    if (!guide.GetGuideStepState(step)) guide.ShowGuide(step, drop->gameObject());
    DropManager::Instance().AddDropObject(drop);
}

} // namespace

bool DropWithHint(int itemId, platform::Vector3 position, GuideStep step, float seconds) {
    auto drop = DropManager::Instance().DropItemCo(DataLoader::Instance().GetItem(itemId), position, true);
    if (drop) EnemyManager::Instance().StartRoutine(HintAt(drop, step, seconds));
    return drop != nullptr;
}

void FollowHint(GuideStep step) {
    auto& hint = GuideManager::Instance().CurGuide;
    // A hint for another step stays.
    if (!hint || hint->GuideStep != step) return;
    hint->canHandle = true;
    hint->OverrideGuideAction();
}

void GuideToNewWeapon() {
    if (!Game::Instance().config.needGuide) return;
    auto& guide = GuideManager::Instance();
    auto hero = GameContext::hero;
    bool canChange = hero && hero->WeaponCtrl->FindEmptyWeaponIndex() < 0; // else nothing could follow the hint
    if (canChange && !guide.GetGuideStepState(GuideStep::ChangeWeapon)) return guide.ShowGuide(GuideStep::ChangeWeapon);
    auto& city = SceneMain::Instance().GuideCityScene;
    if (guide.GetGuideStepState(GuideStep::ToOpenWorld) || !city || !city->transform()) return;
    auto gate = city->transform()->Find("OpenWorld/FollowPoint");
    if (!gate) return;
    Game::Instance().SetSublens(gate, [gate] {
        // Tested again, because the gate may be gone by the time the callback runs.
        if (gate) GuideManager::Instance().ShowGuide(GuideStep::ToOpenWorld, gate->gameObject());
    });
}

} // namespace Tessar
