#include "services/boss_train_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "guide/boss_train_vo.h"
#include "net/net_proxy.h"
#include "net/proto/dungeon_generated.h"
#include "services/package_mgr.h"
#include "services/training_proto_converter.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_play_entrance.h"

namespace Tessar {
namespace {

// Whether the purchase went through; the player is told either way.
template <class Toc> bool IsBought(const Toc& toc) {
    using Result = decltype(toc.result());
    if (toc.result() == Result::DiamondNotEnough) UIDialog::Show("钻石不足", {}, {}, true);
    else if (toc.result() == Result::ResetTimesNotEnough) UIDialog::Show("重置次数不足", {}, {}, true);
    else if (toc.result() != Result::Success) utils::Debugger::LogError("购买挑战次数失败：{0}", toc.result());
    if (toc.result() != Result::Success) return false;
    UIDialog::Show("购买成功", {}, {}, true);
    PackageMgr::Instance().SetPurse({.diamond = toc.leftDiamond()});
    return true;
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
    if (auto& training = GameContext::bossTrainData) {
        training->challengeCount = toc.challengeCount();
        training->challengeCountTime = toc.challengeCountTime();
        training->resetTimes = toc.resetTimes();
    }
    ShowCounts();
}

} // namespace Tessar
