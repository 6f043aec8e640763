/*
 * Fills in what a dungeon level or the current affixes change about a drop, for the rolls of
 * DropManager to read.
 */
#include "dungeon/drop_extra_param.h"

#include <algorithm>

#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/game_context.h"
#include "combat/effects/affix_helper.h"
#include "dungeon/dungeon.h"

namespace Tessar {

int DropExtraParam::TakeLevel(const DropCo& row) {
    auto level = DifficultyHelper::GetCurLevelDifficultyCo();
    // When one of these fails, the row's own group counts and the gold fields keep what they held.
    if (row.copyGroup < 1 || row.copyGoodsCount < 1 || GameContext::curScene != SceneType::Copy || !level)
        return row.copyGroup;
    goldPlus = level->goldPlus;
    goldMultiply = level->goldMultiply;
    return level->weaponDropGroupID;
}

void DropExtraParam::TakeAffixes() {
    using Battle::Affix::AffixHelper;
    auto& affixes = Dungeon::CurrentAffixes();
    energyPlus = AffixHelper::GetFeatureIntValue(affixes, AffixFeatureType::DropEnergyPlus);
    int factor = AffixHelper::GetFeatureIntValue(affixes, AffixFeatureType::GoldDropMultiply,
                                                 [](int a, int b) { return std::max(a, b); });
    // Overwrites a factor set by TakeLevel. A 1 is stored as 0, which DropGold counts as 1 anyway.
    goldMultiply = factor < 2 ? 0 : factor;
}

} // namespace Tessar
