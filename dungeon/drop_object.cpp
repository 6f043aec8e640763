/*
 * Ties an item to its body on the ground and gives it to the player once DropManager has brought
 * it to the hero.
 */
#include "dungeon/drop_object.h"

#include "dungeon/drop_manager.h"
#include "services/item_helper.h"
#include "services/item_vo.h"
#include "units/wrapper_engine_object.h"

namespace Tessar {

DropObject::DropObject(platform::Ref<platform::SceneObject> wrapper) {
    SetGameObject(wrapper);
    WrapperScript = GetComponent<WrapperEngineObject>();
}

void DropObject::SetItemData(std::shared_ptr<const ItemCo> itemCo) {
    itemData = std::make_shared<ItemVo>();
    itemData->Init(std::move(itemCo));
}

void DropObject::PickUp() {
    if (!isEffectItem && !ItemHelper::HasRoomFor(itemData)) return DropManager::Instance().AddDropObject(this);
    if (auto action = PickUpAction) return action(this); // a copy: it may set another one
    // Only the body goes. DropManager owns this object until its sweep in OnFrame, so itemData can
    // still be read below.
    Dispose();
    if (!isEffectItem) ItemHelper::GetItem(itemData);
}

void DropObject::Dispose() {
    if (gameObject()) gameObject()->Destroy();
}

} // namespace Tessar
