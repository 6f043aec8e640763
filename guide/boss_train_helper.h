#pragma once

namespace Tessar {

struct BossTrainVo;

// The way into boss training.
struct BossTrainHelper {
    static void OpenEntry();                                          // what the hall's portal does
    static void Begin(int difficulty);                                // a new run, at once
    static void GenerateBossTrain(BossTrainVo& data, int difficulty); // its rooms; the day's counters stay
};

} // namespace Tessar
