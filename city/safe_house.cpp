/*
 * Puts a room where the city was: clears the city's entities, enemies and drops, loads the room's
 * prefab, moves the hero to its entry and hangs callbacks on the door and two triggers. Walking
 * into a trigger goes through Leave, which switches both triggers off and gives the scene change
 * to the screen mask. The flag `_cityTriggerInit` ties the city trigger's two callbacks together:
 * the hero's first exit arms that way out.
 */
#include "city/safe_house.h"

#include "app/camera_controller.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "city/city_helper.h"
#include "city/light_ctrl.h"
#include "dungeon/drop_manager.h"
#include "enemies/enemy_manager.h"
#include "enemies/pets/pet_manager.h"
#include "foundation/engine_wrappers.h"
#include "net/proto/records_generated.h"
#include "platform/animation/animator.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "units/game_util.h"
#include "units/player.h"
#include "units/unit_physics.h"

namespace Tessar::OpenCity::SafeHouse {

using EngineNative::TriggerWrapper;
using platform::Collider;
using platform::Ref;

void SafeHouse::Init() {
    CityAreaBlockManager::Instance().ClearAllEntity();
    EnemyManager::Instance().ClearAllEnemies(); // the city may have left some where the house stands now
    DropManager::Instance().ClearAll();
    SetGameObject(ResourceManager::Instance().Instantiate("Prefabs/Room/Object/Outdoor/House/SafaHouse.prefab"));
    LightCtrl::Instance().Switch(true);
    NavHelper::ToBoss(); // around the origin
    UI::Close(UI::MINI_MAP);
    CityHelper::ShowWorldProgress(false);
    // Without the prefab there is nothing to stand in, so he goes straight back to the city and
    // the triggers stay null.
    if (!transform()) return ToCity(); // told by the loader

    transform()->SetPosition(platform::Vector3(0));
    if (auto door = transform()->Find("city_door")) {
        _door = door->gameObject()->GetComponent<platform::Animator>();
        door->gameObject()->AddComponent<EngineNative::AnimationEventWrapper>()->AnimationTriggerAction = {
            this, &SafeHouse::CityDoorTrigger};
    }
    auto hero = GameContext::hero;
    if (auto place = transform()->Find("EnterPos")) hero->transform()->SetPosition(place->position());
    PetManager::CallAll();
    if (GameContext::cameraCtrl) GameContext::cameraCtrl->SetEnabled(true);

    CityTrigger = AddWay("Triggers/CityTrigger");
    // This trigger needs an exit callback too, since that is what clears `_cityTriggerInit`.
    CityTrigger->TriggerEnterAction = {this, &SafeHouse::CityTriggerEnter};
    CityTrigger->TriggerExitAction = {this, &SafeHouse::CityTriggerExit};
    BaseTrigger = AddWay("Triggers/BaseTrigger");
    BaseTrigger->TriggerEnterAction = {this, &SafeHouse::BaseTriggerEnter};
}

Ref<TriggerWrapper> SafeHouse::AddWay(const char* path) {
    return transform()->Find(path)->gameObject()->AddComponent<TriggerWrapper>();
}

void SafeHouse::CityDoorTrigger() {
    // Speed 0 holds the animation at this frame; CityTriggerEnter sets 1 to let it run on.
    if (_door) _door->speed = 0;
}

void SafeHouse::CityTriggerExit(const std::any&, Ref<Collider> other) {
    if (GameUtil::CheckPlayer(other, false)) _cityTriggerInit = false;
}

void SafeHouse::CityTriggerEnter(const std::any&, Ref<Collider> other) {
    // The contact made by arriving is ignored; after he has stepped out once, the next one counts.
    if (_cityTriggerInit || !GameUtil::CheckPlayer(other, false)) return;
    if (_door) _door->speed = 1;
    Leave(&SafeHouse::ToCity);
}

void SafeHouse::BaseTriggerEnter(const std::any&, Ref<Collider> other) {
    if (GameUtil::CheckPlayer(other, false)) Leave(&SafeHouse::ToHall);
}

// The house stays until nobody sees it any more.
void SafeHouse::Leave(void (*way)()) {
    // Off before the mask opens, so that a step into either trigger can't ask for another change
    // meanwhile.
    CityTrigger->SetEnabled(false);
    BaseTrigger->SetEnabled(false);
    if (auto hud = UI::Panel<UIHUD>()) hud->HideStoreForceProgress();
    // `way` is a static function, so the mask can call it without holding this object.
    UI::OpenMask(way);
}

void SafeHouse::ToCity() { TransitionHelper::ToCity(); } // to where he last left a block or a dungeon

void SafeHouse::ToHall() {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
    TransitionHelper::ToHall();
}

} // namespace Tessar::OpenCity::SafeHouse
