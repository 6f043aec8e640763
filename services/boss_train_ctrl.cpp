/*
 * Carries the talk with the server about boss training: buying and refreshing attempts, entering,
 * and reporting each room entered and completed. Each request names its handler, which first
 * checks the result through IsBought or Succeeded. The handlers about attempts then store the
 * server's counts in GameContext and redraw the entrance panel. During a run the answers to rooms
 * bring the crate's award and the closing message.
 */
#include "services/boss_train_ctrl.h"

#include "app/data/difficulty_helper.h"
#include "app/game_context.h"
#include "app/scene_main.h"
#include "combat/property.h"
#include "foundation/debugger.h"
#include "guide/boss_train_scene.h"
#include "net/net_proxy.h"
#include "net/proto/dungeon_generated.h"
#include "services/boss_train_proto_converter.h"
#include "services/common_award_vo.h"
#include "services/mail_proto_converter.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/training_proto_converter.h"
#include "services/trial.h"
#include "ui/ui.h"
#include "ui/ui_battle_result.h"
#include "ui/ui_dialog.h"
#include "ui/ui_play_entrance.h"
#include "units/player.h"

namespace Tessar {
namespace {

// Whether the purchase went through; the player is told either way.
template <class Toc> bool IsBought(const Toc& toc) {
    using Result = decltype(toc.result());
    // The result type is taken from the answer, so one template serves both purchases as long as
    // their enums share these names. The chain only tells the player or the log what went wrong;
    // success passes through it untouched and is handled below.
    if (toc.result() == Result::NotNeedBuy) UI::Open<UIPlayEntrance>(); // there are some: he sees how many
    else if (toc.result() == Result::DiamondNotEnough) UIDialog::Show("钻石不足");
    else if (toc.result() == Result::ResetTimesNotEnough) UIDialog::Show("重置次数不足");
    else if (toc.result() != Result::Success) utils::Debugger::LogError("购买挑战次数失败：{0}", toc.result());
    if (toc.result() != Result::Success) return false;
    UIDialog::Show("购买成功");
    // Reached on success alone, so a refused purchase leaves the purse as it was.
    PackageMgr::Instance().SetPurse({.diamond = toc.leftDiamond()});
    return true;
}

template <class Toc> void TakeCounts(const Toc& toc) {
    // The training data may be gone by the time the answer comes; the counts are then dropped.
    auto& training = GameContext::bossTrainData;
    if (!training) return;
    training->challengeCount = toc.challengeCount();
    training->challengeCountTime = toc.challengeCountTime();
    training->resetTimes = toc.resetTimes();
}

// Whether the server agrees; else the log tells.
template <class Toc> bool Succeeded(const Toc& toc, const char* failure) {
    // Compares with the enum's zero value instead of a name, so it fits any answer whose success
    // is 0. An enum with success elsewhere must not be passed here.
    if (toc.result() == decltype(toc.result()){}) return true;
    utils::Debugger::LogError(std::string(failure) + "{0}", toc.result());
    return false;
}

void ShowCounts() {
    if (auto panel = UI::Panel<UIPlayEntrance>()) panel->FreshBtnState();
}

} // namespace

void BossTrainCtrl::TosBuyStageChalCount() {
    GameContext::NetClient->Request<Proto::BuyTrainingChallengeCountTos>({this, &BossTrainCtrl::TocBuyStageChalCount});
}

void BossTrainCtrl::TocBuyStageChalCount(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::BuyTrainingChallengeCountToc>();
    if (!IsBought(toc)) return;
    // This purchase belongs to the other training, so its counts go to GameContext::training and
    // not through TakeCounts. If the answer has no counts, the panel is redrawn with the old ones.
    if (GameContext::training && toc.challengeInfo())
        TrainingProtoConverter::TakeChallengeInfo(*GameContext::training, *toc.challengeInfo());
    ShowCounts();
}

void BossTrainCtrl::TosBuyChalCount() {
    GameContext::NetClient->Request<Proto::BuyBossTrainChallengeCountTos>({this, &BossTrainCtrl::TocBuyChalCount});
}

void BossTrainCtrl::TocBuyChalCount(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::BuyBossTrainChallengeCountToc>();
    if (!IsBought(toc)) return;
    TakeCounts(toc);
    ShowCounts();
}

void BossTrainCtrl::TosRefreshChalCount() {
    GameContext::NetClient->Request<Proto::RefreshBossTrainChallengeCountTos>(
        {this, &BossTrainCtrl::TocRefreshChalCount});
}

void BossTrainCtrl::TocRefreshChalCount(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::RefreshBossTrainChallengeCountToc>();
    if (!Succeeded(toc, "刷新挑战次数失败：")) return;
    TakeCounts(toc);
    ShowCounts();
}

// ---- a run

void BossTrainCtrl::TosEnter() {
    GameContext::NetClient->Request<Proto::EnterBossTrainTos>({this, &BossTrainCtrl::TocEnter}, [](auto& builder) {
        // The data is dereferenced unchecked, so bossTrainData must be set before this is called.
        return BossTrainProtoConverter::ToBossTrainPo(builder, *GameContext::bossTrainData);
    });
}

void BossTrainCtrl::TocEnter(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::EnterBossTrainToc>();
    if (Succeeded(toc, "进入Boss挑战数据同步失败：")) TakeCounts(toc);
    else Trial::TurnBack();
}

void BossTrainCtrl::TosEnterRoom(int roomIndex) {
    GameContext::NetClient->Request<Proto::EnterBossTrainRoomTos>({this, &BossTrainCtrl::TocEnterRoom}, roomIndex);
}

void BossTrainCtrl::TocEnterRoom(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::EnterBossTrainRoomToc>();
    // A room without an award ends here, and neither the mail notice nor the pack update is looked
    // at.
    if (!Succeeded(toc, "进入区域同步失败：") || !toc.award()) return;
    if (auto& scene = SceneMain::Instance().BossTrainScene) // else he has left
        scene->OpenCrateAward(MailProtoConverter::ToAwardVo(*toc.award(), false));
    // An award that went to the mail is not in the pack, so the update is skipped and the player
    // is told where to look.
    if (toc.packFullToMail()) return UIDialog::Show("背包已满，请在邮件中查收!");
    if (toc.update()) PackCtrl::Instance().TakeUpdate(*toc.update());
}

namespace {

// `difficulty` is the one that was won for the first time with this fight, 0 for none.
void Celebrate(int difficulty) {
    if (difficulty > 0) {
        // The server's number is stored without comparing it with the old one. Winning difficulty
        // 2 stores 2 and looks up 3; the line about a newly opened difficulty is added only if
        // there are rows for 3, so the last one gets just the congratulation.
        if (GameContext::bossTrainData) GameContext::bossTrainData->maxCompleteDifficulty = difficulty;
        std::string text = "恭喜你通过了首领试炼！";
        if (int next = difficulty + 1; !DifficultyHelper::GetBossTrainDifficultyCoByDiff(next).empty())
            text += "\n【" + DifficultyHelper::GetDifficultyName(next) + "难度】已开启";
        return UIDialog::Show(text); // a banner would lie over it
    }
    auto hero = GameContext::hero;
    // Judged by the hp at the moment of the answer: a hero healed back to full counts as unhurt,
    // and a missing hero does not.
    bool unhurt = hero && hero->propertyMgr->UnitProperty.hp == hero->HpMax();
    if (auto banner = UI::Open<UIBattleResult>()) banner->ShowComplete(unhurt);
}

} // namespace

void BossTrainCtrl::TosComplateRoom(int roomIndex) {
    GameContext::NetClient->Request<Proto::CompleteBossTrainRoomTos>({this, &BossTrainCtrl::TocComplateRoom},
                                                                     roomIndex);
}

void BossTrainCtrl::TocComplateRoom(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::CompleteBossTrainRoomToc>();
    // A failed report is only logged, with neither banner nor message.
    if (Succeeded(toc, "完成区块同步失败：")) Celebrate(toc.maxCompleteDifficulty());
}

} // namespace Tessar
