/*
 * Answers questions about single training levels by searching the list for their difficulty; a
 * level that is not listed has no stars and no claimed award.
 */
#include "services/training_vo.h"

#include <algorithm>

namespace Tessar {

TrainingLevelVo* TrainingVo::GetByDifficulty(int difficulty) {
    auto found = std::ranges::find(levelInfos, difficulty, &TrainingLevelVo::difficulty);
    return found == levelInfos.end() ? nullptr : &*found;
}

int TrainingVo::GetStar(int difficulty) {
    auto* level = GetByDifficulty(difficulty);
    return level ? level->star : 0;
}

bool TrainingVo::GetAwardGet(int difficulty) {
    auto* level = GetByDifficulty(difficulty);
    return level && level->awardGet;
}

void TrainingVo::SetStar(int difficulty, int star) {
    // A new level starts with its award unclaimed. completeDifficulty is not touched here.
    if (auto* level = GetByDifficulty(difficulty)) level->star = star;
    else levelInfos.push_back({difficulty, star, false});
}

} // namespace Tessar
