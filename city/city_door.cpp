/*
 * Runs the walk into the safe house as a chain of callbacks. The trigger starts a wait, OnFrame
 * counts it and then starts the animation, and the animation calls AnimationTrigger and
 * AnimationEnd. The door holds the controls from its opening until LetGo; from AnimationTrigger on
 * it also moves the hero and keeps the camera controller off. OnDestroy calls LetGo too, so a door
 * that goes early gives back what it took.
 */
#include "city/city_door.h"

#include "app/camera_controller.h"
#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "city/safe_house.h"
#include "foundation/follow_target.h"
#include "platform/animation/animator.h"
#include "platform/core/time.h"
#include "units/player.h"

namespace Tessar::OpenCity {

void CityDoor::Place(platform::Ref<platform::Transform> building, platform::Vector3 portalPoint) {
    auto door = ResourceManager::Instance().Instantiate("Prefabs/scenes/Interactive/city_door.prefab", building);
    if (!door) return;
    door->transform()->SetLocalPosition(portalPoint + platform::Vector3(0, 0, -4));
    door->transform()->SetLocalEulerAngles({0, 0, 180});
    if (auto animator = door->GetComponent<platform::Animator>()) animator->SetEnabled(false); // closed
    door->AddComponent<CityDoor>();
}

void CityDoor::OnPlayerEnter() {
    waits_ = true;
    waited_ = 0;
}

void CityDoor::OnPlayerExit() { waits_ = false; }

void CityDoor::OnFrame() {
    constexpr float Patience = 0.5f;
    if (!waits_ || !GameContext::hero || !GameContext::hero->IsAlive()) return; // it takes nobody dying in
    waited_ += platform::time::Delta();
    if (waited_ < Patience) return;
    // Cleared before the animator is looked up, so one wait opens the door at most once, and
    // without an animator nothing more happens until the next OnPlayerEnter.
    waits_ = false;
    auto animator = gameObject()->GetComponent<platform::Animator>();
    if (!animator) return;
    animator->SetEnabled(true);
    controls_.Take();
}

void CityDoor::AnimationTrigger() {
    if (!GameContext::hero || follow_) return;
    if (GameContext::cameraCtrl) GameContext::cameraCtrl->SetEnabled(false);
    follow_ = GameContext::hero->gameObject()->AddComponent<FollowTarget>();
    follow_->target = transform()->Find("001-0-1/HeroPos");
}

void CityDoor::LetGo() {
    controls_.Release();
    // follow_ also tells whether AnimationTrigger has run; without it the camera is left alone.
    if (!follow_) return;
    follow_->gameObject()->RemoveComponent(follow_);
    if (GameContext::cameraCtrl) GameContext::cameraCtrl->SetEnabled(true);
}

void CityDoor::AnimationEnd() {
    LetGo();
    auto& house = SceneMain::Instance().SafeHouse;
    house = platform::Make<SafeHouse::SafeHouse>();
    house->Init();
}

void CityDoor::OnDestroy() { LetGo(); } // the city can go while he is on his way

} // namespace Tessar::OpenCity

RECORD(Tessar::OpenCity::CityDoor)
