#include "dungeon/portal.h"

#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "dungeon/dungeon_helper.h"
#include "hall/hub_triggers.h"
#include "net/proto/records_generated.h"

namespace Tessar {

void Portal::HideNextLevel(platform::Ref<platform::SceneObject> portal) {
    if (auto sign = portal->transform()->Find("nextlevel")) sign->gameObject()->SetActive(false);
}

void Portal::SetAction(platform::Ref<platform::SceneObject> portal, platform::Action action) {
    auto zone = portal->GetOrAddComponent<TriggerUIHandle>();
    zone->HandleType = HandleType::LevelComplete;
    zone->HandleAction = std::move(action);
}

void Portal::BackToCity() {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::City);
    DungeonHelper::CompleteDungeon();
    TransitionHelper::ToCity();
}

} // namespace Tessar
