#include "dungeon/drop_manager.h"

#include "app/data/data_loader.h"
#include "app/data/drop_tables.h"
#include "app/data/item_tables.h"
#include "dungeon/position_util.h"
#include "foundation/random_mananger.h"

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

std::shared_ptr<const OpenWorldDropCo> WorldDropHelper::GetDrop(int monsterId, int difficulty) {
    return DataLoader::First(DataLoader::Instance().GetOpenWorldDrop(), [=](auto& row) {
        return row->MonstrID == monsterId && row->worldChapter == difficulty;
    });
}

void DropManager::DropEnergyByRate(int rate, const std::vector<int>& range, platform::Vector3 pos,
                                   const DropExtraParam& extraParam) {
    auto& random = RandomMananger::Instance();
    if (range.size() < 2 || (!extraParam.ignoreEnergyDropRate && random.Next(0, 100) >= rate)) return;
    int energy = random.Next(range[0], range[1] + 1) + extraParam.energyPlus;
    if (energy > 0) DropEnergy(energy, pos, true, 0);
}

void DropManager::GeneralDrop(const DropCo& dropCo, const DropRate& rate, platform::Vector3 pos, int, int,
                              const DropExtraParam& extraParam) {
    DropEnergyByRate(rate.energyDropRate, dropCo.energyRange, pos, extraParam);
}

void DropManager::GeneralWorldDrop(const OpenWorldDropCo& dropCo, platform::Vector3 pos, int, const DropExtraParam& extraParam) {
    DropEnergyByRate(dropCo.energyRate, dropCo.energyRange, pos, extraParam);
}

void DropManager::ClearAll() {
    for (auto& drop : drops)
        if (drop->gameObject()) drop->gameObject()->Destroy();
    drops.clear();
}

} // namespace Tessar

RECORD(Tessar::DropManager)
