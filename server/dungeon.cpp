/*
 * Follows a player through his dungeon runs and counts what he may do in limited number. The
 * current run is player.Game().roomCopy: an update replaces it, completed rooms are marked in it,
 * the end of a training is checked against it, and going to the hall drops it. Entries and resets
 * are counted in the training's challengeInfo, and revives by type in player.state.relives, so
 * both outlast the run. Entries, purchases and revives are checked in full before their first
 * change, so a refusal takes nothing from the player.
 */
#include <algorithm>
#include <climits>

#include "server/answers.h"
#include "services/trial.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

// Expects the player to have a training with its counters; neither pointer is checked.
ChallengeInfoPoT& Counters(Player& player) { return *player.Game().training->challengeInfo; }

// Finds the entry of a type or adds it, so there is always one to count in. The list holds
// pointers, so a reference given out stays good when a later call makes the list grow.
RelivePoT& Relives(Player& player, ReliveTypePo type) {
    auto& relives = player.state.relives;
    auto found = std::ranges::find_if(relives, [=](auto& relive) { return relive->type == type; });
    if (found != relives.end()) return **found;
    relives.push_back(std::make_unique<RelivePoT>());
    relives.back()->type = type;
    return *relives.back();
}

} // namespace

// A training run counts as an entry with its first layer; the novice run is free.
UpdateCopyTocT Answer(Player& player, const UpdateCopyTosT& tos) {
    UpdateCopyTocT toc;
    // A run without a current layer is never stored, and CompleteRoomTosT relies on that when it
    // follows the pointer unchecked.
    if (!tos.copy || !tos.copy->curLayer) return Refuse(toc, UpdateCopyResultPo::Invalid);
    bool isTraining = tos.copy->type == DungeonTypePo::Train;
    bool isEntry = isTraining && tos.copy->curLayer->index == 0 && tos.copy->difficulty > 0;
    // Asked before the run is stored: a refused entry leaves the earlier run in place.
    if (isEntry && !player.MayEnter(Trial::Stage, Counters(player).count))
        return Refuse(toc, UpdateCopyResultPo::Invalid);
    player.Game().roomCopy = Copy(tos.copy);
    if (!isTraining) return toc;
    if (isEntry) ++Counters(player).count;
    // Copied after the count went up, so the player sees this entry included.
    toc.challengeInfo = std::make_unique<ChallengeInfoPoT>(Counters(player));
    return toc;
}

ChangeSceneTypeTocT Answer(Player& player, const ChangeSceneTypeTosT& tos) {
    ChangeSceneTypeTocT toc;
    // A number from outside may lie beyond the enum's values; MIN and MAX themselves are allowed.
    if (tos.sceneType < SceneTypePo::MIN || tos.sceneType > SceneTypePo::MAX)
        return Refuse(toc, ChangeSceneTypeResultPo::Invalid);
    player.Info().sceneType = tos.sceneType;
    // Rooms reported after this find no run and are refused, except for a novice.
    if (tos.sceneType == SceneTypePo::Hall) player.Game().roomCopy = nullptr;
    return toc;
}

CompleteRoomTocT Answer(Player& player, const CompleteRoomTosT& tos) {
    CompleteRoomTocT toc;
    auto& run = player.Game().roomCopy;
    if (!run && player.IsNovice()) return toc; // the tutorial's dungeon is never sent: there is nothing to keep of it
    if (!run) return Refuse(toc, CompleteRoomResultPo::NoData);
    auto& layer = *run->curLayer;
    // Difficulty and layer must be those of the stored run, or a late message about an earlier
    // layer would mark a room of the present one. The index is checked at both ends before it is
    // used.
    if (run->difficulty != tos.difficulty || layer.index != tos.layerIndex || tos.roomIndex < 0 ||
        tos.roomIndex >= static_cast<int>(layer.rooms.size()))
        return Refuse(toc, CompleteRoomResultPo::Invalid);
    auto& room = *layer.rooms[tos.roomIndex];
    if (room.complete) return Refuse(toc, CompleteRoomResultPo::AlreadyComplete);
    room.complete = true;
    // Where the run goes on after a break. He may have gone back for what an earlier room gives.
    layer.curRoomIndex = std::max(layer.curRoomIndex, tos.roomIndex);
    return toc;
}

CompleteTrainingTocT Answer(Player& player, const CompleteTrainingTosT& tos) {
    CompleteTrainingTocT toc;
    auto& run = player.Game().roomCopy;
    auto& levels = player.tables.levels.rows;
    bool isRun = run && run->type == DungeonTypePo::Train && run->difficulty == tos.difficulty;
    // Difficulty 0 passes without a row in the table.
    bool isKnown = tos.difficulty == 0 || // the novice run
                   std::ranges::any_of(levels, [&](auto& row) { return row->difficulty == tos.difficulty; });
    if (!isRun || !isKnown) return Refuse(toc, CompleteTrainingResultPo::Invalid);
    auto& training = *player.Game().training;
    training.completeDifficulty = std::max(training.completeDifficulty, tos.difficulty);
    auto found =
        std::ranges::find_if(training.levelInfos, [&](auto& level) { return level->difficulty == tos.difficulty; });
    bool isNew = found == training.levelInfos.end();
    // The first completion adds an entry. The reference leads to the object behind the pointer and
    // not into the list, so it holds for the rest of the function.
    auto& level = isNew ? *training.levelInfos.emplace_back(std::make_unique<TrainingLevelPoT>()) : **found;
    level.difficulty = tos.difficulty;
    // The best result counts: 3 stars followed by 1 stay 3.
    level.star = std::max(level.star, tos.star);

    if (!level.awardGet) { // the award that the difficulty's last row promises
        auto award = std::make_unique<AwardPoT>();
        std::string goods;
        // Later rows overwrite earlier ones, but empty ones don't: for "a", "b" and an empty row
        // the award is "b".
        for (auto& row : levels)
            if (row->difficulty == tos.difficulty && !row->awardItemIds.empty()) goods = row->awardItemIds;
        Player::AddGoods(*award, goods);
        // Compared with a fresh award to see whether the goods came to anything. If not, awardGet
        // stays false, and a later completion gives the award should the table have one by then.
        bool isEmpty = *award == AwardPoT();
        if (!isEmpty) {
            toc.update = player.Grant(*award);
            toc.awardInMail = !toc.update;
            // The award moves to one place, into the mail or into the answer, so here the answer
            // shows it only when the pack took it.
            if (toc.awardInMail) player.SendMail("训练奖励", "背包已满，奖励已随邮件发送。", std::move(award));
            else toc.award = std::move(award);
            level.awardGet = true;
        }
    }
    // Copied last, to include the new stars and awardGet.
    toc.levelInfo = std::make_unique<TrainingLevelPoT>(level);
    return toc;
}

BuyTrainingChallengeCountTocT Answer(Player& player, const BuyTrainingChallengeCountTosT&) {
    using Result = BuyTrainingChallengeCountResultPo;
    BuyTrainingChallengeCountTocT toc;
    auto& counters = Counters(player);
    int price = player.tables.General(GeneralKeyConst::Training_CostDiamond_Id, 0);
    // The order of the three checks decides which reason the player reads. Someone with entries
    // left hears that first, even if he has no diamonds either.
    if (counters.count < player.tables.General(GeneralKeyConst::Training_ChalCount_Id, 0))
        return Refuse(toc, Result::NotNeedBuy);
    if (counters.resetTimes >= player.tables.General(GeneralKeyConst::Training_ResetTimes_Id, 0))
        return Refuse(toc, Result::ResetTimesNotEnough);
    if (player.Info().diamond < price) return Refuse(toc, Result::DiamondNotEnough);
    player.Info().diamond -= price;
    // The count of used entries starts over, while resetTimes goes up and brings the limit of
    // purchases nearer.
    counters.count = 0;
    ++counters.resetTimes;
    toc.costDiamond = price;
    toc.leftDiamond = player.Info().diamond;
    toc.challengeInfo = std::make_unique<ChallengeInfoPoT>(counters);
    return toc;
}

RefreshTrainingChallengeCountTocT Answer(Player& player, const RefreshTrainingChallengeCountTosT&) {
    RefreshTrainingChallengeCountTocT toc;
    toc.challengeInfo = std::make_unique<ChallengeInfoPoT>(Counters(player));
    return toc;
}

// A death alone changes nothing here; what is counted and paid for is the revive.
PlayerDieTocT Answer(Player&, const PlayerDieTosT&) { return {}; }

// Free and gold revives are limited each day, diamond revives never.
PlayerReliveTocT Answer(Player& player, const PlayerReliveTosT& tos) {
    PlayerReliveTocT toc;
    auto& info = player.Info();
    // Stays in force for diamond revives, so that one comparison below serves all three types.
    int limit = INT_MAX;
    if (tos.type == ReliveTypePo::Free) {
        limit = player.tables.General(GeneralKeyConst::Relive_FreeCount_Id, 0);
    } else if (tos.type == ReliveTypePo::Gold) {
        limit = player.tables.General(GeneralKeyConst::Relive_GoldCount_Id, 0);
    } else if (tos.type != ReliveTypePo::Diamond) {
        // Must come before Relives, which would otherwise add an entry for a type that doesn't
        // exist.
        return Refuse(toc, PlayerReliveResultPo::UnknownType);
    }
    // A reference into the stored entry, so raising it below is all it takes to keep the count.
    int& revives = Relives(player, tos.type).count;
    if (revives >= limit) return Refuse(toc, PlayerReliveResultPo::NoReliveTimes);
    // At most one of the two prices is above zero, and a free revive has neither. With a gold
    // price of 50 and 40 gold in hand, a gold revive ends at the check below with nothing taken.
    int gold = tos.type == ReliveTypePo::Gold ? player.tables.General(GeneralKeyConst::Relive_CostGold_Id, 0) : 0;
    int diamond =
        tos.type == ReliveTypePo::Diamond ? player.tables.General(GeneralKeyConst::Relive_CostDiamond_Id, 0) : 0;
    if (info.gold < gold) return Refuse(toc, PlayerReliveResultPo::NoEnoughGold);
    if (info.diamond < diamond) return Refuse(toc, PlayerReliveResultPo::NoEnoughDiamond);
    info.gold -= gold;
    info.diamond -= diamond;
    ++revives;
    // Within a boss run the revive counts for that run, too; entering a new run sets this number
    // back to 0.
    if (info.sceneType == SceneTypePo::BossTrain) ++player.Game().bossTrain->reliveTimes;
    toc.reliveInfo = std::make_unique<RelivePoT>();
    toc.reliveInfo->type = tos.type;
    toc.reliveInfo->count = revives;
    toc.leftGold = info.gold;
    toc.leftDiamond = info.diamond;
    return toc;
}

GetReliveInfoTocT Answer(Player& player, const GetReliveInfoTosT&) {
    GetReliveInfoTocT toc;
    // Relives adds what is missing, so the answer has an entry for each listed type even before
    // the first revive.
    for (auto type : EnumValuesReliveTypePo())
        toc.relives.push_back(std::make_unique<RelivePoT>(Relives(player, type)));
    return toc;
}

} // namespace Tessar::Server
