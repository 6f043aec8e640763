/*
 * Sends requests about scenes and stage training to the server and applies the answers. Each Tos
 * method names its Toc method as the handler; that one checks the result, then updates the shared
 * training record, the pack or the purse. Failures are logged and leave those records as they
 * were. The award listener is the exception: it is called after a failed completion too.
 */
#include "app/scene_ctrl.h"

#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/dungeon_generated.h"
#include "services/common_award_vo.h"
#include "services/mail_proto_converter.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/training_proto_converter.h"
#include "services/training_vo.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_play_entrance.h"

namespace Tessar {

using utils::Debugger;

namespace {

// Answers that lack what they are for change nothing.
bool IsUsable(const void* part, const char* answer) {
    // Both the answer's record and the local training record are needed, since callers dereference
    // the two right after this. The message tells which one is missing.
    if (part && GameContext::training) return true;
    Debugger::LogError("{0}: {1}", answer, part ? "there is no training record" : "the answer lacks its record");
    return false;
}

} // namespace

void SceneCtrl::TosChangeScene(Proto::SceneTypePo sceneType) {
    GameContext::NetClient->Request<Proto::ChangeSceneTypeTos>({this, &SceneCtrl::TocChangeScene}, sceneType);
}

void SceneCtrl::TocChangeScene(const Network::ProtoWrapper& wrapper) {
    // A success needs no action; only a failure leaves a trace, in the log.
    if (wrapper.As<Proto::ChangeSceneTypeToc>().result() != Proto::ChangeSceneTypeResultPo::Success)
        Debugger::LogError("同步场景类型出错");
}

void SceneCtrl::TosCompleteTraining(int diffculty, int star) {
    GameContext::NetClient->Request<Proto::CompleteTrainingTos>({this, &SceneCtrl::TocCompleteTraining}, diffculty,
                                                                star);
}

void SceneCtrl::TocCompleteTraining(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::CompleteTrainingToc>();
    CommonAwardVo award; // each difficulty pays once
    if (toc.result() != Proto::CompleteTrainingResultPo::Success) {
        Debugger::LogError("同步训练模式出错：{0}", toc.result());
    } else if (auto* level = toc.levelInfo(); IsUsable(level, "CompleteTraining")) {
        auto& training = *GameContext::training;
        // For a known difficulty only awardGet is taken over, and the stored star count stays. A
        // new difficulty is added with all three values.
        if (auto* known = training.GetByDifficulty(level->difficulty())) known->awardGet = level->awardGet();
        else training.levelInfos.push_back({level->difficulty(), level->star(), level->awardGet()});
        if (toc.award()) award = MailProtoConverter::ToAwardVo(*toc.award(), false);
        // The pack changes only when the answer carries both an award and an update.
        if (toc.award() && toc.update()) PackCtrl::Instance().TakeUpdate(*toc.update());
    }
    // After a failed or unusable answer the listener gets the empty award made above, so it must
    // cope with that.
    if (trainGetTrainingAction) trainGetTrainingAction(award); // whatever came: the way home leads through it
    // Stands outside the success branch, so it depends on the flag alone, and comes after the
    // listener has run.
    if (toc.awardInMail()) UIDialog::Show("背包已满，请在邮件中查收!");
}

void SceneCtrl::TosBuyTrainChallengeCount() {
    GameContext::NetClient->Request<Proto::BuyTrainingChallengeCountTos>({this, &SceneCtrl::TocBuyTrainChallengeCount});
}

void SceneCtrl::TocBuyTrainChallengeCount(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::BuyTrainingChallengeCountToc>();
    if (toc.result() != Proto::BuyTrainingChallengeCountResultPo::Success)
        return Debugger::LogError("购买挑战次数失败：{0}", toc.result());
    if (!IsUsable(toc.challengeInfo(), "BuyTrainingChallengeCount")) return;
    // The server's numbers replace a local count: nothing is added up here, and nothing changed
    // when the request was sent.
    TrainingProtoConverter::TakeChallengeInfo(*GameContext::training, *toc.challengeInfo());
    // This is the balance left after the purchase, not the price. Only the diamond field is named.
    PackageMgr::Instance().SetPurse({.diamond = toc.leftDiamond()});
}

void SceneCtrl::TosRefreshTrainChallengeCount() {
    GameContext::NetClient->Request<Proto::RefreshTrainingChallengeCountTos>(
        {this, &SceneCtrl::TocRefreshTrainChallengeCount});
}

void SceneCtrl::TocRefreshTrainChallengeCount(const Network::ProtoWrapper& wrapper) {
    auto& toc = wrapper.As<Proto::RefreshTrainingChallengeCountToc>();
    if (toc.result() != Proto::RefreshTrainingChallengeCountResultPo::Success)
        return Debugger::LogError("刷新挑战次数失败：{0}", toc.result());
    if (!IsUsable(toc.challengeInfo(), "RefreshTrainingChallengeCount")) return;
    TrainingProtoConverter::TakeChallengeInfo(*GameContext::training, *toc.challengeInfo());
    // The count is stored before the panel redraws its buttons; if the panel isn't there, the
    // stored count is enough.
    if (auto panel = UI::Panel<UIPlayEntrance>()) panel->FreshBtnState();
}

} // namespace Tessar
