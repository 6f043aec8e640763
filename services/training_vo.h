#pragma once

#include <cstdint>
#include <vector>

namespace Tessar {

struct TrainingLevelVo {
    int difficulty = 0;    // from 1
    int star = 0;          // more than 0: completed
    bool awardGet = false; // its award has been claimed
};

// The player's progress in stage training. Some of it has no caller yet.
struct TrainingVo {
    int completeDifficulty = 0; // the highest one, 0 for none
    std::vector<TrainingLevelVo> levelInfos;
    int challengeCount = 0;         // entries used in this period
    int64_t challengeCountTime = 0; // the server's mark on the count
    int resetTimes = 0;             // purchases made in this period

    TrainingLevelVo* GetByDifficulty(int difficulty); // null when there is none
    int GetStar(int difficulty);
    bool GetAwardGet(int difficulty);
    void SetStar(int difficulty, int star);
};

} // namespace Tessar
