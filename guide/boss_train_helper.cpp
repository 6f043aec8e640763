#include "guide/boss_train_helper.h"

#include <fmt/format.h>

#include "app/data/difficulty_helper.h"
#include "app/data/difficulty_tables.h"
#include "app/data/general.h"
#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "foundation/game_const.h"
#include "foundation/random_mananger.h"
#include "guide/boss_train_vo.h"
#include "net/proto/records_generated.h"
#include "services/boss_train_ctrl.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"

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
    if (row.extraBossNum >= static_cast<int>(all.size())) return all;
    auto drawn = RandomMananger::Instance().RandomSelectIndex(row.extraBossNum, static_cast<int>(all.size())).value();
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
    add(Type::Start);
    for (auto& row : DifficultyHelper::GetBossTrainDifficultyCoByDiff(difficulty)) {
        auto& fight = add(Type::Boss);
        fight.level = row->level;
        fight.config = row;
        fight.mainBossId = RandomMananger::Instance().Select(row->mainBossIds);
        fight.extraBossIds = DrawExtraBosses(*row);
        fight.bossTrapId = DifficultyHelper::RandomBossTrapIdByGroup(row->bossTrapGroupId);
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
    if (GameContext::worldDifficulty <= 0) return UIDialog::Show("通过【开放世界-难度1】后可解锁");
    auto& data = Data();
    if (data.challengeCount < GeneralNumber(GeneralKeyConst::BossTrain_ChalCount_Id)) {
        if (data.maxCompleteDifficulty == 0) return Begin(1);
        UI::Open(UI::DifficultySelectBossTrain);
        return;
    }
    if (data.resetTimes >= GeneralNumber(GeneralKeyConst::BossTrain_ResetTimes_Id)) return UIDialog::Show("挑战次数不足");
    UIDialog::Show(fmt::format("是否花费{}钻石回复首领试炼次数", GeneralNumber(GeneralKeyConst::BossTrain_CostDiamond_Id)),
                   [] { BossTrainCtrl::Instance().TosBuyChalCount(); }, {}, true);
}

} // namespace Tessar
