#pragma once

#include <memory>
#include <vector>

#include "foundation/engine_object.h"
#include "foundation/scene_singleton.h"

namespace Tessar {

struct ItemCo;

// Something on the ground that the hero can take.
class DropObject : public EngineNative::EngineObject {
public:
    std::shared_ptr<const ItemCo> item; // null for energy
    int energy = 0;
    platform::Vector3 position{0};
};

class DropManager : public SceneSingleton<DropManager> {
public:
    std::vector<platform::Own<DropObject>> drops;

    // With `randomPosOffset` they lie a little aside. `stackNumber` pieces, or as many as configured for 0.
    void DropEnergy(int energyValue, platform::Vector3 dropPos, bool randomPosOffset, int stackNumber);
    platform::Ref<DropObject> DropItemCo(std::shared_ptr<const ItemCo> itemCo, platform::Vector3 pos, bool randomPosOffset);
    void AddDropObject(platform::Ref<DropObject> dropObj); // from now on it can be taken
    void ClearAll();

    FIELDS_OF(DropManager, platform::Component)
};

} // namespace Tessar
