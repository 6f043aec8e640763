#pragma once
// Tables of what enemies, props and crates leave behind. A range is [minimum, maximum], a rate is a percentage,
// a weight counts against the other weights of the same draw.

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/fields.h"

namespace Tessar {

struct DropCo {
    int id = 0;
    int week = 0;     // nothing reads it yet
    int DropType = 0; // 0 crate, 1 breakable prop, 2 enemy
    int MonstrID = 0; // which one: the crate's kind, 0 for props, the enemy's id
    std::vector<int> goldRange;
    std::vector<int> energyRange;
    int copyGroup = 0;      // drop group of the goods
    int copyGoodsCount = 0; // goods drawn from it
    FIELDS(DropCo, id, week, DropType, MonstrID, goldRange, energyRange, copyGroup, copyGoodsCount)
};

struct DropGroupCo {
    int id = 0;
    std::string goods; // "item_count_weight,item_count_weight"; see DropItemConfig
    FIELDS(DropGroupCo, id, goods)
};

// One entry of a list of goods.
struct DropItemConfig {
    int itemId = 0;
    int itemNum = 0;
    int itemWeight = 0;

    // Reads "item_count_weight". Throws when there are fewer than three parts or one isn't a number.
    static DropItemConfig ParseFrom(std::string_view configStr);
    static std::vector<DropItemConfig> ParseList(std::string_view goods); // separated by commas
};

struct DropLayerWeightCo {
    int id = 0;
    int difficulty = 0;
    int layer = 0;
    int monsterDropEnergy = 0; // rates for enemies
    int monsterDropGold = 0;
    int monsterDropGroup = 0;
    int breakDropEnergy = 0; // rates for breakable props
    int breakDropGold = 0;
    int breakDropGroup = 0;
    int crateDropEnergy = 0; // weights of the two kinds of reward crate: gold and energy,
    int crateDropDrug = 0;   // or drugs
    FIELDS(DropLayerWeightCo, id, difficulty, layer, monsterDropEnergy, monsterDropGold, monsterDropGroup,
           breakDropEnergy, breakDropGold, breakDropGroup, crateDropEnergy, crateDropDrug)
};

// Drops in the city. "InCopy" fields hold inside its dungeons.
struct OpenWorldDropCo {
    int id = 0;
    int MonstrID = 0;                     // enemy; 10001 stands for breakable props
    int worldChapter = 0;                 // difficulty of the city
    int dropRate = 0;                     // rate of items
    std::vector<int> dropNumber;          // range
    std::vector<int> dropItemLevel;       // range
    std::vector<int> dropNumberInCopy;    // range
    std::vector<int> dropItemLevelInCopy; // range
    int fixItemId = 0;                    // always dropped, unless 0
    std::vector<int> goldRange;
    std::vector<int> goldRangeInCopy;
    int goldRate = 0;
    std::vector<int> energyRange;
    int energyRate = 0;
    FIELDS(OpenWorldDropCo, id, MonstrID, worldChapter, dropRate, dropNumber, dropItemLevel, dropNumberInCopy,
           dropItemLevelInCopy, fixItemId, goldRange, goldRangeInCopy, goldRate, energyRange, energyRate)
};

// How the pool of the city's drops is filled for one level of items.
struct OpenWorldDropWeightCo {
    int id = 0;
    int level = 0; // of the items
    int type = 0;
    int difficulty = 0;
    int dropWeight = 0;
    int dropNumber = 0; // items of that level in the pool
    FIELDS(OpenWorldDropWeightCo, id, level, type, difficulty, dropWeight, dropNumber)
};

// Reward crates in the city's dungeons.
struct OpenWorldRoomCrateDropCo {
    int id = 0;
    int difficulty = 0;
    int layer = 0;
    int crateDropSupply = 0; // weight of a crate with gold and energy
    int crateDropItem = 0;   // weight of a crate with goods of dropGroup
    std::vector<int> goldRange;
    std::vector<int> energyRange;
    int dropGroup = 0;
    int dropGoodsCount = 0;
    FIELDS(OpenWorldRoomCrateDropCo, id, difficulty, layer, crateDropSupply, crateDropItem, goldRange, energyRange,
           dropGroup, dropGoodsCount)
};

} // namespace Tessar
