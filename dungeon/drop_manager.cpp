#include "dungeon/drop_manager.h"

#include "app/data/item_tables.h"
#include "dungeon/position_util.h"

namespace Tessar {

void DropManager::DropEnergy(int energyValue, platform::Vector3 dropPos, bool randomPosOffset, int) {
    auto drop = platform::Make<DropObject>();
    drop->energy = energyValue;
    drop->position = randomPosOffset ? utils::PositionUtil::GetRandomNearPos(dropPos) : dropPos;
    drops.push_back(std::move(drop));
}

platform::Ref<DropObject> DropManager::DropItemCo(std::shared_ptr<const ItemCo> itemCo, platform::Vector3 pos,
                                                  bool randomPosOffset) {
    auto drop = platform::Make<DropObject>();
    drop->item = std::move(itemCo);
    drop->position = randomPosOffset ? utils::PositionUtil::GetRandomNearPos(pos) : pos;
    drops.push_back(std::move(drop));
    return drops.back().get();
}

void DropManager::AddDropObject(platform::Ref<DropObject>) {}

void DropManager::ClearAll() {
    for (auto& drop : drops)
        if (drop->gameObject()) drop->gameObject()->Destroy();
    drops.clear();
}

} // namespace Tessar

RECORD(Tessar::DropManager)
