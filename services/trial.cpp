/*
 * Decides whether the player may enter a trial, and offers further entries for diamonds when his
 * are used up. Bar weighs the entries used, from the player's records, against the number in the
 * table General. Enter acts on the result: it runs the action, explains the lock, or goes on to
 * the purchase, which is sent only from the dialog's callback.
 */
#include "services/trial.h"

#include <fmt/format.h>

#include "app/data/general.h"
#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "guide/boss_train_vo.h"
#include "net/proto/records_generated.h"
#include "services/analytics_sdk.h"
#include "services/boss_train_ctrl.h"
#include "services/training_vo.h"
#include "ui/ui_dialog.h"

namespace Tessar {
namespace {

int Bought(TrialKind kind) { // further entries, today
    if (kind == TrialKind::Stage) return GameContext::training ? GameContext::training->resetTimes : 0;
    return GameContext::bossTrainData ? GameContext::bossTrainData->resetTimes : 0;
}

void Buy(TrialKind kind) {
    if (kind == TrialKind::Stage) {
        BossTrainCtrl::Instance().TosBuyStageChalCount();
        AnalyticsSdk::BuyTrainCount();
    } else {
        BossTrainCtrl::Instance().TosBuyChalCount();
        AnalyticsSdk::BuyBossTrainCount();
    }
}

} // namespace

int Trial::Entries() const { return GeneralNumber(entriesId); }

int Trial::Used() const {
    // Without a record no entries count as used. With 3 entries a day, 0 to 2 used let him in and
    // 3 gives UsedUp.
    if (kind == TrialKind::Stage) return GameContext::training ? GameContext::training->challengeCount : 0;
    return GameContext::bossTrainData ? GameContext::bossTrainData->challengeCount : 0;
}

TrialBar Trial::Bar() const { return BarAt(GameContext::worldDifficulty, Used(), Entries()); }

void Trial::Enter(platform::Action enter, const std::string& locked, const std::string& usedUp) const {
    switch (Bar()) {
    case TrialBar::None: return enter();
    case TrialBar::Locked:
        return UIDialog::Show(locked.empty() ? fmt::format("完成开放城市难度1才可以进入{}模式", name) : locked);
    case TrialBar::UsedUp: break;
    }
    Refresh(); // if a new day has begun while he stood here, his next try leads in
    // The rows are found by their position: if entriesId were 40, the price would be in row 41 and
    // the limit of purchases in row 42.
    int price = GeneralNumber(entriesId + 1), purchases = GeneralNumber(entriesId + 2);
    if (Bought(kind) >= purchases) return UIDialog::Show(usedUp.empty() ? "挑战次数已使用完毕" : usedUp);
    // The callback carries its own copy of kind, so it needs no Trial when the player agrees.
    UIDialog::Show(
        fmt::format("是否花费{}钻石回复{}次数", price, name), [kind = kind] { Buy(kind); }, {}, true);
}

void Trial::Refresh() const {
    if (kind == TrialKind::Stage) SceneCtrl::Instance().TosRefreshTrainChallengeCount();
    else BossTrainCtrl::Instance().TosRefreshChalCount();
}

void Trial::TurnBack() {
    if (!GameContext::hero) return;
    SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Hall);
    TransitionHelper::ToHall();
}

} // namespace Tessar
