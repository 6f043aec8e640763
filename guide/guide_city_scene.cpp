#include "guide/guide_city_scene.h"

#include "app/resource_manager.h"
#include "platform/assets/template.h"

namespace Tessar {

GuideCityScene::GuideCityScene(platform::Ref<platform::SceneObject> object) {
    SetGameObject(object);
    EnemyTriggerRoot = object->transform()->Find("EnemyTriggerRoot");
    object->KeepAcrossScenes();
}

void GuideCityScene::AddActorAsset(int index) {
    auto& actor = guideSceneActorAsset[index];
    if (!actor)
        actor = ResourceManager::Instance().SyncLoad<platform::Template>("Actors/Actor_" + std::to_string(index) + ".prefab");
}

void GuideCityScene::SetEnemyTrigger(int index) {
    auto trigger = EnemyTriggerRoot ? EnemyTriggerRoot->Find(std::to_string(index)) : nullptr;
    if (trigger) trigger->gameObject()->SetActive(true);
}

} // namespace Tessar
