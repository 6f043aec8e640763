#pragma once

#include <memory>

#include "foundation/engine_object.h"
#include "platform/core/delegate.h"

namespace Tessar {

class WrapperEngineObject;
struct ItemCo;
struct ItemVo;

// An item on the ground, shown by its model. Once it was added to the DropManager, the hero takes it by walking near.
class DropObject : public EngineNative::EngineObject {
public:
    explicit DropObject(platform::Ref<platform::SceneObject> wrapper);

    std::shared_ptr<ItemVo> itemData;                                 // what the player gets
    platform::Ref<WrapperEngineObject> WrapperScript;                 // holds the model
    platform::Delegate<void(platform::Ref<DropObject>)> PickUpAction; // happens instead of all else when he takes it
    bool isEffectItem = false; // only a sign of what he has got: comes from any distance

    void SetItemData(std::shared_ptr<const ItemCo> itemCo); // a fresh item of that row
    void SetItemVo(std::shared_ptr<ItemVo> itemVo) { itemData = std::move(itemVo); }
    void PickUp();  // or it lies there until the pack has room
    void Dispose(); // it is gone
};

} // namespace Tessar
