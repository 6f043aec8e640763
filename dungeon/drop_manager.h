#pragma once

#include <array>
#include <memory>
#include <vector>

#include "dungeon/drop_extra_param.h"
#include "dungeon/drop_object.h"
#include "dungeon/flying_item.h"
#include "foundation/scene_singleton.h"

namespace Tessar {

struct DropGroupCo;
struct DropItemConfig;
struct OpenWorldDropCo;
struct OpenWorldDropWeightCo;

// What drops something, as the tables number it.
struct DropType {
    static constexpr int Crate = 0, Breakable = 1, Monster = 2;
};

struct WorldDropHelper {
    static std::shared_ptr<const OpenWorldDropCo> GetDrop(int monsterId, int difficulty); // null when there is no row
};

// How many items of a level the city still drops at once.
struct DropWeightNumber {
    std::shared_ptr<const OpenWorldDropWeightCo> config;
    int leftNum = 0;
};

// All that lies on the ground for the hero or flies to him, and the rolls by which it drops.
class DropManager : public SceneSingleton<DropManager> {
public:
    using Vector3 = platform::Vector3;
    using Drop = platform::Ref<DropObject>;

    static std::vector<int> HeroWeapons(); // ids of those in his hands, which nobody offers him again

    std::array<std::vector<platform::Own<FlyingItem>>, 4> flyItemMap; // by FlyItemType, idle ones included
    std::vector<Drop> dropObjects;                                    // that can be taken
    std::vector<Drop> _pickingUpObjs;                                 // on their way to the hero
    float flySpeed = 10;                                              // theirs, units a second

    // ---- items. With `randomPosOffset` they fall a little aside. Each can be taken once it was added

    Drop MakeDrop(std::shared_ptr<const ItemCo> itemCo, Vector3 dropPos, bool randomPosOffset); // nothing is in it yet
    // These are null without a row. The second one gives that very item.
    Drop DropItemCo(std::shared_ptr<const ItemCo> itemCo, Vector3 pos, bool randomPosOffset);
    Drop DropItemCo(std::shared_ptr<ItemVo> itemVo, Vector3 pos, bool randomPosOffset);
    void AddDropObject(Drop dropObj);

    // ---- coins and crystals, each worth `stackNumber`, the last one what is left

    void DropFlyingItem(FlyItemType itemType, int itemValue, int stackNumber, Vector3 dropPos, bool randomPosOffset,
                        platform::Delegate<void(platform::Ref<FlyingItem>)> touchCallback,
                        std::vector<platform::Ref<FlyingItem>>* flyingItems = nullptr);
    // A stack number of 0 takes the configured one.
    void DropGoldCoin(int goldValue, Vector3 dropPos, bool randomPosOffset, int stackNumber);
    void DropEnergy(int energyValue, Vector3 dropPos, bool randomPosOffset, int stackNumber);
    platform::Ref<FlyingItem> GetFlyingItem(FlyItemType itemType); // an idle one; null without a template
    void FlyOnTouch(platform::Ref<FlyingItem> item);               // the hero gets it

    // ---- by the tables; see drop_rolls.cpp

    void GeneralDrop(const DropCo& dropCo, const DropRate& rate, Vector3 pos, int dropGroupId, int dropGroupCount,
                     const DropExtraParam& extraParam);
    void DropGold(int dropType, int goldDropRate, const std::vector<int>& goldRange, Vector3 pos,
                  const DropExtraParam& extraParam);
    void DropEnergy(int dropType, int energyDropRate, const std::vector<int>& energyRange, Vector3 pos,
                    const DropExtraParam& extraParam);
    void DropByGroup(int dropGroupId, int dropGroupCount, Vector3 pos, const std::vector<int>& ignoreItems,
                     bool randomPosOffset);
    // So many different entries of the group; none when it has too few.
    std::vector<DropItemConfig> RandomDropGroupGoods(const DropGroupCo& dropGroupCo, int dropGroupCount,
                                                     const std::vector<int>& ignoreItems);

    void GeneralWorldDrop(const OpenWorldDropCo& dropCo, Vector3 pos, int dropType, const DropExtraParam& extraParam);
    void ExtraWorldCopyDrop(const OpenWorldDropCo& dropCo, Vector3 pos, int dropType, const DropExtraParam& extraParam);
    // From the items of these levels, both ends included. `fixItemId` comes on top, 0 for none.
    void DropWorldItemByLevel(int difficulty, int minItemLevel, int maxItemLevel, int minDropNumber, int maxDropNumber,
                              Vector3 pos, const DropExtraParam& extraParam, int fixItemId);
    // The first one of that level, type and difficulty; -1 when there is none.
    static int FindDropWeightNumber(const std::vector<DropWeightNumber>& weights, int level, int type, int difficulty);

    // ---- all of them

    void ClearAll();
    void MoveDropObjectPosition(Vector3 offset);

    void OnFrame() override;
    FIELDS_OF(DropManager, platform::Component)

private:
    void DropWorldItem(const OpenWorldDropCo& dropCo, const std::vector<int>& number, const std::vector<int>& levels,
                       Vector3 pos, const DropExtraParam& extraParam, int fixItemId);
    void CheckNearDrop();
    void CheckPickingUpObjs();

    std::vector<platform::Own<DropObject>> _drops; // every one whose body is still there
};

} // namespace Tessar
