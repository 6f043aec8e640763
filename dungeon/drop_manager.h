#pragma once

#include <memory>
#include <vector>

#include "foundation/engine_object.h"
#include "foundation/scene_singleton.h"

namespace Tessar {

struct DropCo;
struct ItemCo;
struct OpenWorldDropCo;

// Chances in percent.
struct DropRate {
    int energyDropRate = 0, goldDropRate = 0, groupRate = 0;
};

// What the run and the place change about a drop.
struct DropExtraParam {
    bool fixedPosOffset = false;
    bool ignoreGoldDropRate = false, ignoreEnergyDropRate = false, ignoreItemDropRate = false; // it drops in any case
    int goldPlus = 0, goldMultiply = 0; // added first; a factor of 0 counts as 1
    int energyPlus = 0;
    int itemCountPlus = 0;
    int weaponQuality = 0;
    std::vector<int> ignoreItems;       // ids
};

// Something on the ground that the hero can take.
class DropObject : public EngineNative::EngineObject {
public:
    std::shared_ptr<const ItemCo> item; // null for energy
    int energy = 0;
    platform::Vector3 position{0};
};

struct WorldDropHelper {
    static std::shared_ptr<const OpenWorldDropCo> GetDrop(int monsterId, int difficulty); // null when there is no row
};

class DropManager : public SceneSingleton<DropManager> {
public:
    std::vector<platform::Own<DropObject>> drops;

    // With `randomPosOffset` they lie a little aside. `stackNumber` pieces, or as many as configured for 0.
    void DropEnergy(int energyValue, platform::Vector3 dropPos, bool randomPosOffset, int stackNumber);
    void DropGoldCoin(int, platform::Vector3, bool, int) {} // nothing yet
    platform::Ref<DropObject> DropItemCo(std::shared_ptr<const ItemCo> itemCo, platform::Vector3 pos, bool randomPosOffset);
    void AddDropObject(platform::Ref<DropObject> dropObj); // from now on it can be taken
    // Energy by its rate, for now.
    void GeneralDrop(const DropCo& dropCo, const DropRate& rate, platform::Vector3 pos, int dropGroupId, int dropGroupCount,
                     const DropExtraParam& extraParam);
    void GeneralWorldDrop(const OpenWorldDropCo& dropCo, platform::Vector3 pos, int dropType, const DropExtraParam& extraParam);
    void ExtraWorldCopyDrop(const OpenWorldDropCo&, platform::Vector3, int, const DropExtraParam&) {} // nothing yet
    void ClearAll();

    FIELDS_OF(DropManager, platform::Component)

private:
    void DropEnergyByRate(int rate, const std::vector<int>& range, platform::Vector3 pos, const DropExtraParam& extraParam);
};

} // namespace Tessar
