// What drops: rolls by the tables of dungeons and of the open city.

#include "app/data/data_loader.h"
#include "app/data/drop_tables.h"
#include "app/data/general.h"
#include "app/data/item_tables.h"
#include "app/game.h"
#include "app/game_context.h"
#include "dungeon/drop_manager.h"
#include "foundation/debugger.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "services/item_vo.h"

namespace Tessar {

using platform::Vector3;
using utils::Debugger;

namespace {

// The roll is 0 to 99, so 30 percent passes on 0 to 29, a value of 100 or more passes every time
// and 0 never does.
bool Rolled(int percent) { return RandomMananger::Instance().Next(100) < percent; }

// Gold and energy come from props and enemies by chance, and from crates only where they drop in any case.
bool Drops(bool always, int dropType, int percent) {
    // With `always` set, no number is drawn at all, and the kind of source doesn't matter.
    return always || ((dropType == DropType::Breakable || dropType == DropType::Monster) && Rolled(percent));
}

// The index of one of them, by weight; any when none has one.
template <class T, class F> int Draw(const std::vector<T>& from, F weight) {
    auto& random = RandomMananger::Instance();
    // A negative index means that the weights gave no choice, and then each entry is equally
    // likely. The list must not be empty, as there would be no index to return; both callers see
    // to that first.
    int index = random.RandomWeights(from, weight);
    return index < 0 ? random.Next(static_cast<int>(from.size())) : index;
}

struct DropItemWeight {
    std::shared_ptr<const ItemCo> itemCo;
    int weight = 0;
};

struct DropPoolWeight {
    // The numbers do double duty: they are matched with the type column of the weight table, and
    // less 1 they are the index of the pool in MakePools.
    static constexpr int Part = 1, Weapon = 2, Drug = 3;
    int dropType = 0; // one of these
    int weight = 0;
    std::vector<DropItemWeight> pool;
};

// The items of these levels that the caps know, in pools that aren't empty.
std::vector<DropPoolWeight> MakePools(const std::vector<DropWeightNumber>& caps, int difficulty, int minLevel,
                                      int maxLevel, int weaponQuality) {
    // The order has to follow the constants, Part, Weapon, Drug, because the items are sorted in
    // by `type - 1`.
    std::vector<DropPoolWeight> pools = {
        {DropPoolWeight::Part, GeneralNumber(GeneralKeyConst::PartDropRate_Id), {}},
        {DropPoolWeight::Weapon, GeneralNumber(GeneralKeyConst::WeaponDropRate_Id), {}},
        {DropPoolWeight::Drug, GeneralNumber(GeneralKeyConst::DrugDropRate_Id), {}}};
    for (auto& item : DataLoader::Instance().GetItem()) {
        if (item->level < minLevel || item->level > maxLevel) continue;
        // Only weapons are held to the quality; parts and drugs of any quality stay in.
        if (item->gType == ItemType::Weapon && weaponQuality > 0 && item->quality != weaponQuality) continue;
        int type = item->gType == ItemType::Part     ? DropPoolWeight::Part
                   : item->gType == ItemType::Weapon ? DropPoolWeight::Weapon
                   : item->gType == ItemType::Drug   ? DropPoolWeight::Drug
                                                     : 0;
        // Other item types get 0 and so no cap, as does a level that has no row for this type.
        // Both are left out.
        int cap = type ? DropManager::FindDropWeightNumber(caps, item->level, type, difficulty) : -1;
        // The weight comes from the row of the cap, so all items of the same level and type are
        // equally likely.
        if (cap >= 0) pools[type - 1].pool.push_back({item, caps[cap].config->dropWeight});
    }
    // Comes last, since removing a pool shifts the others and `type - 1` no longer finds them.
    // From here on the pools are told apart by dropType.
    std::erase_if(pools, [](auto& pool) { return pool.pool.empty(); });
    return pools;
}

} // namespace

// ---- gold and energy

void DropManager::DropGold(int dropType, int goldDropRate, const std::vector<int>& goldRange, Vector3 pos,
                           const DropExtraParam& extraParam) {
    if (!Drops(extraParam.ignoreGoldDropRate, dropType, goldDropRate)) return;
    // The bonus goes in before the factor. A roll of 30 with goldPlus 10 and a factor of 2 makes
    // 80 gold, not 70.
    int total = RandomMananger::Instance().InRange(goldRange) + extraParam.goldPlus;
    if (total < 1) return;
    int factor = std::max(extraParam.goldMultiply, 1); // makes the coins richer, not more
    // The stack grows by the same factor as the total: 40 gold in stacks of 10 are 4 coins, and
    // doubled, 80 in stacks of 20, they are still 4.
    DropGoldCoin(total * factor, pos, !extraParam.fixedPosOffset, GameContext::game->config.GoldStackNumber * factor);
}

void DropManager::DropEnergy(int dropType, int energyDropRate, const std::vector<int>& energyRange, Vector3 pos,
                             const DropExtraParam& extraParam) {
    if (!Drops(extraParam.ignoreEnergyDropRate, dropType, energyDropRate)) return;
    int total = RandomMananger::Instance().InRange(energyRange) + extraParam.energyPlus;
    // The 0 picks the overload for a plain value and lets it take the configured stack number.
    if (total > 0) DropEnergy(total, pos, !extraParam.fixedPosOffset, 0);
}

// ---- dungeons

void DropManager::GeneralDrop(const DropCo& dropCo, const DropRate& rate, Vector3 pos, int dropGroupId,
                              int dropGroupCount, const DropExtraParam& extraParam) {
    // Gold, energy and items are rolled one by one, so a single source can give all three or
    // nothing.
    DropGold(dropCo.DropType, rate.goldDropRate, dropCo.goldRange, pos, extraParam);
    DropEnergy(dropCo.DropType, rate.energyDropRate, dropCo.energyRange, pos, extraParam);
    if (Drops(extraParam.ignoreItemDropRate, dropCo.DropType, rate.groupRate))
        DropByGroup(dropGroupId, dropGroupCount, pos, extraParam.ignoreItems, !extraParam.fixedPosOffset);
}

void DropManager::DropByGroup(int dropGroupId, int dropGroupCount, Vector3 pos, const std::vector<int>& ignoreItems,
                              bool randomPosOffset) {
    if (dropGroupId <= 0 || dropGroupCount <= 0) return;
    auto group = DataLoader::Instance().GetDropGroup(dropGroupId);
    if (!group) return Debugger::LogError("未配置掉落组{0}", dropGroupId);
    if (group->goods.empty()) return;
    // An unknown item is logged and skipped, and the others still drop. An itemNum of 3 makes
    // three separate drops, each with an item of its own.
    for (auto& goods : RandomDropGroupGoods(*group, dropGroupCount, ignoreItems)) {
        auto item = DataLoader::Instance().GetItem(goods.itemId);
        if (!item) Debugger::LogError("Item {0} 未配置", goods.itemId);
        for (int i = 0; item && i < goods.itemNum; ++i) AddDropObject(DropItemCo(item, pos, randomPosOffset));
    }
}

std::vector<DropItemConfig> DropManager::RandomDropGroupGoods(const DropGroupCo& dropGroupCo, int dropGroupCount,
                                                              const std::vector<int>& ignoreItems) {
    auto left = DropItemConfig::ParseList(dropGroupCo.goods);
    std::erase_if(left, [&](auto& entry) { return std::ranges::find(ignoreItems, entry.itemId) != ignoreItems.end(); });
    std::vector<DropItemConfig> drawn;
    // Counted after the ignored items are out: of 5 entries with 2 ignored, a count of 4 finds
    // only 3 and gives nothing at all. This also keeps Draw from ever seeing an empty list below.
    if (static_cast<int>(left.size()) < dropGroupCount) {
        Debugger::LogError("{0}数量大于配置的物品数{1}", dropGroupCount, left.size());
        return {};
    }
    while (static_cast<int>(drawn.size()) < dropGroupCount) {
        int index = Draw(left, [](auto& entry) { return entry.itemWeight; });
        drawn.push_back(left[index]);
        // What was drawn leaves the list, so no entry comes twice and the next draw weighs only
        // the rest.
        left.erase(left.begin() + index);
    }
    return drawn;
}

// ---- the open city

std::shared_ptr<const OpenWorldDropCo> WorldDropHelper::GetDrop(int monsterId, int difficulty) {
    return DataLoader::First(DataLoader::Instance().GetOpenWorldDrop(),
                             [=](auto& row) { return row->MonstrID == monsterId && row->worldChapter == difficulty; });
}

void DropManager::GeneralWorldDrop(const OpenWorldDropCo& dropCo, Vector3 pos, int dropType,
                                   const DropExtraParam& extraParam) {
    DropGold(dropType, dropCo.goldRate, dropCo.goldRange, pos, extraParam);
    DropEnergy(dropType, dropCo.energyRate, dropCo.energyRange, pos, extraParam);
    if (Rolled(dropCo.dropRate))
        DropWorldItem(dropCo, dropCo.dropNumber, dropCo.dropItemLevel, pos, extraParam, dropCo.fixItemId);
}

void DropManager::ExtraWorldCopyDrop(const OpenWorldDropCo& dropCo, Vector3 pos, int dropType,
                                     const DropExtraParam& extraParam) {
    // In a copy the gold has its own range but the same rate. Energy isn't dropped, the items come
    // without a roll of dropRate, and the 0 leaves out the fixed item.
    DropGold(dropType, dropCo.goldRate, dropCo.goldRangeInCopy, pos, extraParam);
    DropWorldItem(dropCo, dropCo.dropNumberInCopy, dropCo.dropItemLevelInCopy, pos, extraParam, 0);
}

void DropManager::DropWorldItem(const OpenWorldDropCo& dropCo, const std::vector<int>& number,
                                const std::vector<int>& levels, Vector3 pos, const DropExtraParam& extraParam,
                                int fixItemId) {
    auto ends = [](const std::vector<int>& range) {
        // The comparison serves as the index, 0 or 1: {2, 5} gives 2 to 5, {3} gives 3 to 3, and
        // an empty list 0 to 0.
        return range.empty() ? std::pair(0, 0) : std::pair(range[0], range[range.size() > 1]);
    };
    auto [minNumber, maxNumber] = ends(number);
    auto [minLevel, maxLevel] = ends(levels);
    // With a maximum of 0 nothing drops, not even the fixed item or the extra ones of
    // itemCountPlus.
    if (maxNumber > 0)
        DropWorldItemByLevel(dropCo.worldChapter, minLevel, maxLevel, minNumber, maxNumber, pos, extraParam, fixItemId);
}

int DropManager::FindDropWeightNumber(const std::vector<DropWeightNumber>& weights, int level, int type,
                                      int difficulty) {
    // Gives an index and not a reference, which holds only until an entry is erased from the list.
    auto found = std::ranges::find_if(weights, [=](auto& weight) {
        return weight.config->level == level && weight.config->type == type && weight.config->difficulty == difficulty;
    });
    return found == weights.end() ? -1 : static_cast<int>(found - weights.begin());
}

void DropManager::DropWorldItemByLevel(int difficulty, int minItemLevel, int maxItemLevel, int minDropNumber,
                                       int maxDropNumber, Vector3 pos, const DropExtraParam& extraParam,
                                       int fixItemId) {
    auto& data = DataLoader::Instance();
    // The caps live for this one call: each starts with the dropNumber of its row and limits how
    // many items of that level and type are drawn below.
    std::vector<DropWeightNumber> caps;
    for (auto& row : data.GetOpenWorldDropWeight())
        if (row->difficulty == difficulty && row->level >= minItemLevel && row->level <= maxItemLevel)
            caps.push_back({row, row->dropNumber});
    if (caps.empty())
        return Debugger::LogError("世界难度{0}下物品等级[{1}-{2}]的配置不存在", difficulty, minItemLevel, maxItemLevel);

    auto pools = MakePools(caps, difficulty, minItemLevel, maxItemLevel, extraParam.weaponQuality);
    // The upper end of Next is left out, hence the + 1: for 1 to 3 it draws from 1, 2 and 3. With
    // equal or swapped ends the minimum counts.
    int count = minDropNumber < maxDropNumber ? RandomMananger::Instance().Next(minDropNumber, maxDropNumber + 1)
                                              : minDropNumber;
    std::vector<std::shared_ptr<const ItemCo>> items;
    for (count += extraParam.itemCountPlus; count > 0; --count) {
        if (pools.empty()) return Debugger::LogError("掉落的总池子个数为0");
        // Two draws lead to an item: first the kind, by the rates of the pools, then the item in
        // it. More items in a pool therefore don't make its kind more likely.
        auto& [type, weight, pool] = pools[pools.size() == 1 ? 0 : Draw(pools, [](auto& each) { return each.weight; })];
        // Searches anew on each call, because erasing a used-up cap shifts the indexes of those
        // behind it.
        auto capOf = [&, type = type](const ItemCo& item) {
            return FindDropWeightNumber(caps, item.level, type, difficulty);
        };
        // Clears out what the caps no longer allow. If level 3 weapons had 1 left and one was
        // drawn, their cap is gone, and the other level 3 weapons leave the pool here. The second
        // test catches rows that start with a dropNumber of 0.
        std::erase_if(pool, [&](auto& entry) {
            int cap = capOf(*entry.itemCo);
            return cap < 0 || caps[cap].leftNum <= 0;
        });
        if (pool.empty()) {
            Debugger::LogError("所选取的等级{0}-{1}在世界难度{2}下的{3}不足", minItemLevel, maxItemLevel, difficulty,
                               type == DropPoolWeight::Part ? "组件" : "武器");
            // The emptied pool stays in the list and may be chosen again. Each such try uses up
            // one of the count, so the loop ends, with fewer items than were rolled.
            continue;
        }
        int index = Draw(pool, [](auto& entry) { return entry.weight; });
        // Kept before the erase, which destroys the pool's entry; the cap below is then looked up
        // from this copy. Once erased, the entry can't be drawn a second time.
        items.push_back(pool[index].itemCo);
        pool.erase(pool.begin() + index);
        int cap = capOf(*items.back());
        if (--caps[cap].leftNum <= 0) caps.erase(caps.begin() + cap);
    }
    // Comes on top of the count and is held to no level, quality or cap.
    if (fixItemId > 0) {
        if (auto item = data.GetItem(fixItemId)) items.push_back(item);
        else Debugger::LogError("Item {0} 未配置", fixItemId);
    }
    // Things are laid down only after all draws are done. They share one position, so without the
    // random offset they lie on top of each other.
    for (auto& item : items) AddDropObject(DropItemCo(item, pos, !extraParam.fixedPosOffset));
}

} // namespace Tessar
