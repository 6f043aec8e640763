/*
 * Keeps a player's boss run on the server and pays for what he does in it. Entering checks the run
 * he sends against the level table and stores a copy of it; the later answers find rooms by their
 * index in that copy, mark bosses as beaten and hand out the goods of crates. All answers work on
 * player.Game().bossTrain, which holds the rooms as well as the counters of entries and resets.
 * Winning every boss raises the highest completed difficulty, and that in turn decides which
 * difficulty may be entered next.
 */
#include <algorithm>

#include "foundation/game_const.h"
#include "server/answers.h"
#include "services/trial.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr int CrateGold = 300; // for each difficulty

// A template, as several answers carry these three fields under the same names.
template <class Toc> void WriteCounters(Toc& toc, const BossTrainPoT& data) {
    toc.challengeCount = data.challengeCount;
    toc.challengeCountTime = data.challengeCountTime;
    toc.resetTimes = data.resetTimes;
}

// Gives null for an index outside the run, so callers may pass what the player sent, or that minus
// one, unchecked. The rooms stay owned by data, and the pointer holds until the rooms are cleared
// by the next entry.
BossTrainRoomPoT* RoomAt(BossTrainPoT& data, int index) {
    return index >= 0 && index < static_cast<int>(data.rooms.size()) ? data.rooms[index].get() : nullptr;
}

// A run has a fight and a crate for each level of its difficulty, and difficulties open one after the other.
bool FollowsTheTables(const Player& player, const BossTrainPoT& run, int won) {
    // With difficulty 2 won, a run of 3 passes and one of 4 doesn't.
    if (run.difficulty > won + 1) return false;
    // The pairs are compared in order: for a difficulty whose rows have levels 1 and 2, the run
    // must go boss 1, crate 1, boss 2, crate 2.
    std::vector<std::pair<BossTrainRoomTypePo, int>> expected, found;
    for (auto& row : player.tables.bossTrainLevels.rows)
        if (row->difficulty == run.difficulty)
            for (auto type : {BossTrainRoomTypePo::Boss, BossTrainRoomTypePo::Crate})
                expected.emplace_back(type, row->level);
    // Start rooms have no row in the table, so they are left out of the comparison.
    for (auto& room : run.rooms)
        if (room->type != BossTrainRoomTypePo::Start) found.emplace_back(room->type, room->level);
    return found == expected;
}

} // namespace

RefreshBossTrainChallengeCountTocT Answer(Player& player, const RefreshBossTrainChallengeCountTosT&) {
    RefreshBossTrainChallengeCountTocT toc;
    WriteCounters(toc, *player.Game().bossTrain);
    return toc;
}

BuyBossTrainChallengeCountTocT Answer(Player& player, const BuyBossTrainChallengeCountTosT&) {
    using Result = BuyBossTrainChallengeCountResultPo;
    BuyBossTrainChallengeCountTocT toc;
    auto& data = *player.Game().bossTrain;
    int price = player.tables.General(GeneralKeyConst::BossTrain_CostDiamond_Id, 0);
    // challengeCount counts the entries used, not those left. With a limit of 3, a count of 2 is
    // refused here, and a count of 3 may be bought back to 0.
    if (data.challengeCount < player.tables.General(GeneralKeyConst::BossTrain_ChalCount_Id, 0))
        return Refuse(toc, Result::NotNeedBuy);
    if (data.resetTimes >= player.tables.General(GeneralKeyConst::BossTrain_ResetTimes_Id, 0))
        return Refuse(toc, Result::ResetTimesNotEnough);
    if (player.Info().diamond < price) return Refuse(toc, Result::DiamondNotEnough);
    // Nothing changes before the last check has passed, so a refused purchase costs neither
    // diamonds nor a reset.
    player.Info().diamond -= price;
    data.challengeCount = 0;
    ++data.resetTimes;
    toc.costDiamond = price;
    toc.leftDiamond = player.Info().diamond;
    WriteCounters(toc, data);
    return toc;
}

// The run is the player's, its counters are ours.
EnterBossTrainTocT Answer(Player& player, const EnterBossTrainTosT& tos) {
    EnterBossTrainTocT toc;
    if (!tos.data) return Refuse(toc, EnterBossTrainResultPo::NoData);
    auto& data = *player.Game().bossTrain;
    if (!player.MayEnter(Trial::Boss, data.challengeCount))
        return Refuse(toc, EnterBossTrainResultPo::ChallengeCountNotEnough);
    // Still before the first change: a refused run leaves the stored one and its counters as they
    // were.
    if (!FollowsTheTables(player, *tos.data, data.maxCompleteDifficulty))
        return Refuse(toc, EnterBossTrainResultPo::NoData);
    data.difficulty = tos.data->difficulty;
    data.curRoomIndex = 0;
    data.reliveTimes = 0;
    data.rooms.clear();
    for (auto& room : tos.data->rooms) {
        data.rooms.push_back(Copy(room));
        // The player's own flags are not taken over. Otherwise a run could arrive with its bosses
        // beaten, and its crates would open at once.
        data.rooms.back()->complete = data.rooms.back()->awardGet = false;
    }
    ++data.challengeCount;
    WriteCounters(toc, data);
    return toc;
}

EnterBossTrainRoomTocT Answer(Player& player, const EnterBossTrainRoomTosT& tos) {
    EnterBossTrainRoomTocT toc;
    auto& data = *player.Game().bossTrain;
    auto* room = RoomAt(data, tos.roomIndex);
    // The first room has none before it: RoomAt gets -1 and gives null.
    auto* before = room ? RoomAt(data, tos.roomIndex - 1) : nullptr;
    // A crate opens only when the room just before it is complete, which CompleteBossTrainRoomTosT
    // brings about for boss rooms.
    if (!room || (room->type == BossTrainRoomTypePo::Crate && before && !before->complete))
        return Refuse(toc, EnterBossTrainRoomResultPo::InvalidRoom);
    data.curRoomIndex = tos.roomIndex;
    // Entering an emptied crate again succeeds, but without an award, so a repeated message pays
    // nothing twice.
    if (room->type != BossTrainRoomTypePo::Crate || room->awardGet) return toc;

    auto& rows = player.tables.bossTrainLevels.rows;
    auto row = std::ranges::find_if(
        rows, [&](auto& row) { return row->difficulty == data.difficulty && row->level == room->level; });
    if (row == rows.end()) return Refuse(toc, EnterBossTrainRoomResultPo::NoConfig);
    toc.award = std::make_unique<AwardPoT>();
    // Difficulty 3 gives 900 gold and 3 yzCoin, besides the goods of the level's row.
    toc.award->gold = CrateGold * data.difficulty;
    toc.award->yzCoin = data.difficulty;
    Player::AddGoods(*toc.award, (*row)->awardItemIds);
    toc.update = player.Grant(*toc.award);
    // No update from Grant means that the award didn't go into the pack. It is then mailed as a
    // copy, because the answer shows it in both cases.
    toc.packFullToMail = !toc.update;
    if (toc.packFullToMail) player.SendMail("首领试炼奖励", "背包已满，奖励已随邮件发送。", Copy(toc.award));
    // Set whichever way the award went, by pack or by mail.
    room->awardGet = true;
    return toc;
}

CompleteBossTrainRoomTocT Answer(Player& player, const CompleteBossTrainRoomTosT& tos) {
    CompleteBossTrainRoomTocT toc;
    auto& data = *player.Game().bossTrain;
    auto* room = RoomAt(data, tos.roomIndex);
    if (!room || room->type != BossTrainRoomTypePo::Boss)
        return Refuse(toc, CompleteBossTrainRoomResultPo::NotValidBossRoom);
    room->complete = true;
    toc.roomIndex = tos.roomIndex;
    // Asks for all bosses rather than for the last room, so the order in which they were beaten
    // doesn't matter.
    bool isWon = std::ranges::all_of(
        data.rooms, [](auto& room) { return room->type != BossTrainRoomTypePo::Boss || room->complete; });
    // The record only rises, and the answer names it only when it is new. With a record of 2,
    // winning 3 sets it to 3, while winning 1 again changes nothing.
    if (isWon && data.difficulty > data.maxCompleteDifficulty)
        toc.maxCompleteDifficulty = data.maxCompleteDifficulty = data.difficulty;
    return toc;
}

} // namespace Tessar::Server
