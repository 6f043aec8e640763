/*
 * Lays out a run of boss training and starts it. OpenEntry either begins at once or opens the
 * choice of difficulty, and Begin draws the rooms before it sends the enter message and changes
 * the scene. The run lives in the shared training data of GameContext, which is created on first
 * use.
 */
#include "guide/boss_train_helper.h"

#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "foundation/random_mananger.h"
#include "guide/boss_train_vo.h"
#include "net/proto/records_generated.h"
#include "services/boss_train_ctrl.h"
#include "services/trial.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

BossTrainVo& Data() {
    auto& data = GameContext::bossTrainData;
    if (!data) data = std::make_shared<BossTrainVo>(); // nobody has logged in
    return *data;
}

std::vector<int> DrawExtraBosses(const BossTrainLevelDifficultyCo& row) {
    auto& all = row.extraBossIds;
    if (row.extraBossNum < 1) return {};
    // Asking for as many as there are, or more, gives the whole list in its own order, with no
    // draw.
    if (row.extraBossNum >= static_cast<int>(all.size())) return all;
    auto drawn = RandomMananger::Instance().RandomSelectIndex(row.extraBossNum, static_cast<int>(all.size())).value();
    // The draw yields places in the list, which are overwritten by the ids found there: from ids
    // {11, 12, 13}, places {2, 0} become {13, 11}.
    for (int& place : drawn) place = all[place];
    return drawn;
}

} // namespace

void BossTrainHelper::GenerateBossTrain(BossTrainVo& data, int difficulty) {
    using Type = Proto::BossTrainRoomTypePo;
    data.difficulty = difficulty;
    data.curRoomIndex = data.reliveTimes = 0;
    data.rooms.clear();
    auto add = [&](Type type) -> BossTrainRoomVo& {
        auto& room = data.rooms.emplace_back();
        room.type = type;
        room.index = static_cast<int>(data.rooms.size()) - 1;
        return room;
    };
    // Two rows give five rooms: start, boss, crate, boss, crate, with indexes 0 to 4.
    add(Type::Start);
    for (auto& row : DifficultyHelper::GetBossTrainDifficultyCoByDiff(difficulty)) {
        auto& fight = add(Type::Boss);
        fight.level = row->level;
        fight.config = row;
        fight.mainBossId = RandomMananger::Instance().Select(row->mainBossIds);
        fight.extraBossIds = DrawExtraBosses(*row);
        fight.bossTrapId = DifficultyHelper::RandomBossTrapIdByGroup(row->bossTrapGroupId);
        // Adding a room may move the others in memory, so the reference to the fight must not be
        // used from here on.
        auto& reward = add(Type::Crate);
        reward.level = row->level;
        reward.config = row;
    }
}

void BossTrainHelper::Begin(int difficulty) {
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::BossTrain);
    GenerateBossTrain(Data(), difficulty);
    BossTrainCtrl::Instance().TosEnter();
    TransitionHelper::ToBossTrain();
}

void BossTrainHelper::OpenEntry() {
    Trial::Boss.Enter(
        [] {
            // Whoever has not completed any difficulty has nothing to choose, and starts with 1.
            if (Data().maxCompleteDifficulty == 0) Begin(1);
            else UI::Open(UI::DifficultySelectBossTrain);
        },
        "通过【开放世界-难度1】后可解锁", "挑战次数不足");
}

} // namespace Tessar
