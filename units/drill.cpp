/*
 * Puts the drill's prefab at a given place, starts its Open clip and hands its animator to the
 * caller for the rest.
 */
#include "units/drill.h"

#include "app/resource_manager.h"

namespace Tessar {

platform::Ref<platform::Animator> PlaceDrill(platform::Vector3 place) {
    auto drill = ResourceManager::Instance().Instantiate("Prefabs/scenes/Interactive/Drill.prefab");
    if (!drill) return nullptr;
    drill->transform()->SetPosition(place);
    auto animator = drill->GetOrAddComponent<platform::Animator>();
    animator->Play("Open");
    return animator;
}

} // namespace Tessar
