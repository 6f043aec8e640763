#pragma once

#include <vector>

namespace Tessar {

struct DropCo;

// Chances in percent.
struct DropRate {
    int energyDropRate = 0, goldDropRate = 0, groupRate = 0;
};

// What the run and the place change about a drop.
struct DropExtraParam {
    bool fixedPosOffset = false; // it lies exactly where it is dropped
    bool ignoreGoldDropRate = false, ignoreEnergyDropRate = false, ignoreItemDropRate = false; // it drops in any case
    int goldPlus = 0, goldMultiply = 0; // added first; a factor below 1 counts as 1
    int energyPlus = 0;
    int itemCountPlus = 0;
    int weaponQuality = 0;             // above 0: weapons of this quality only
    std::vector<int> ignoreItems = {}; // ids that a drop group doesn't give

    // The row's drop group. In a dungeon it is the level's, which also adds to the gold.
    int TakeLevel(const DropCo& row);
    void TakeAffixes(); // of the dungeon below the city: more energy and gold
};

} // namespace Tessar
