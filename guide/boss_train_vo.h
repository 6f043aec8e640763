#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace Tessar {

struct BossTrainLevelDifficultyCo;

namespace Proto {
enum class BossTrainRoomTypePo : int8_t;
} // namespace Proto

struct BossTrainRoomVo {
    Proto::BossTrainRoomTypePo type = {};
    int index = 0;                 // place in the run
    int level = 0;                 // of the row that the room was made from; 0 for the start room
    int mainBossId = 0;            // boss rooms only, like the next two
    std::vector<int> extraBossIds; // fought together with the main boss
    int bossTrapId = 0;            // BossTrap row, 0 for none
    bool complete = false;         // the server knows the boss room as won
    bool awardGet = false;         // the server knows the crate as opened
    std::shared_ptr<const BossTrainLevelDifficultyCo> config; // that row; null when there is none
};

// A run of boss training, and the player's counters.
struct BossTrainVo {
    int difficulty = 0;
    std::vector<BossTrainRoomVo> rooms;
    int curRoomIndex = 0;           // as the server recorded it last
    int maxCompleteDifficulty = 0;  // 0 for none
    int challengeCount = 0;         // entries used today
    int64_t challengeCountTime = 0; // the server's mark on the count
    int resetTimes = 0;             // purchases made today
    int reliveTimes = 0;            // revives used in the run
};

} // namespace Tessar
