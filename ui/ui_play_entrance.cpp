#include "ui/ui_play_entrance.h"

#include <ctime>
#include <fmt/format.h>

#include "app/data/city_tables.h"
#include "app/data/general.h"
#include "app/game_context.h"
#include "app/scene_ctrl.h"
#include "app/transition_helper.h"
#include "foundation/time_util.h"
#include "guide/boss_train_vo.h"
#include "net/server_time.h"
#include "platform/core/time.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/boss_train_ctrl.h"
#include "services/training_vo.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"

namespace Tessar {
namespace {

constexpr platform::Color White(1, 1, 1, 1), Red(1, 0, 0, 1), Green(0, 1, 0, 1);

void Show(platform::Text& info, const std::string& text, const platform::Color& color) {
    info.text = text;
    info.color = color;
}

// From now until 23:59:59 of this day.
int SecondsLeftToday() {
    int64_t now = ServerTime::GetServerTime();
    std::tm end = TimeUtil::ToDateTime(TimeUtil::GetTimeStamp(false));
    end.tm_hour = 23;
    end.tm_min = end.tm_sec = 59;
    end.tm_isdst = -1; // the clocks may change until then
    return static_cast<int>((static_cast<int64_t>(std::mktime(&end)) * 1000 - now) / 1000);
}

// What a click on a training mode leads to.
void Enter(const DailyMode& mode, const std::string& name, int bought, platform::Action enter, platform::Action buy) {
    if (GameContext::worldDifficulty <= 0) return UIDialog::Show("完成开放城市难度1才可以进入" + name + "模式");
    if (mode.CanEnterPlayMode) return enter();
    if (bought >= mode.resetTimes) return UIDialog::Show("挑战次数已使用完毕");
    UIDialog::Show(fmt::format("是否花费{}钻石回复{}次数", mode.resetCost, name), std::move(buy), {}, true);
}

} // namespace

DailyMode DailyMode::Read(int generalId) {
    return {.challengeCount = GeneralNumber(generalId),
            .resetCost = GeneralNumber(generalId + 1),
            .resetTimes = GeneralNumber(generalId + 2)};
}

void UIPlayEntrance::OnCreate() {
    bossMode = DailyMode::Read(1);
    stageMode = DailyMode::Read(1001);
}

void UIPlayEntrance::Open() {
    UIBehaviour::Open();
    FreshBtnState();
    SceneCtrl::Instance().TosRefreshTrainChallengeCount(); // a new day may have begun
    BossTrainCtrl::Instance().TosRefreshChalCount();
}

// ---- what is left today

void UIPlayEntrance::FreshBtnState() {
    nextDaySecTime = SecondsLeftToday();
    secCountTimer = 0;
    Show(*worldInfo, "每日0点重置城市关卡", White);
    ShowEntries(*stageInfo, stageMode, GameContext::training ? GameContext::training->challengeCount : 0);
    ShowEntries(*bossInfo, bossMode, GameContext::bossTrainData ? GameContext::bossTrainData->challengeCount : 0);
    ShowTime();
}

void UIPlayEntrance::ShowEntries(platform::Text& info, DailyMode& mode, int used) const {
    mode.CanEnterPlayMode = used < mode.challengeCount;
    if (GameContext::worldDifficulty <= 0) return Show(info, "完成开放城市难度1后解锁", White);
    Show(info, fmt::format("可进入次数{}/{}", mode.challengeCount - used, mode.challengeCount), Green);
}

void UIPlayEntrance::ShowTime() {
    if (GameContext::worldDifficulty <= 0) return; // it says so
    auto text = "重置时间: " + GetSecondString();
    if (!stageMode.CanEnterPlayMode) Show(*stageInfo, text, Red);
    if (!bossMode.CanEnterPlayMode) Show(*bossInfo, text, Red);
}

std::string UIPlayEntrance::GetSecondString() const { return TimeUtil::ConvertTime(nextDaySecTime); }

void UIPlayEntrance::OnFrame() {
    secCountTimer += platform::time::UnscaledDelta();
    if (secCountTimer < 1) return;
    secCountTimer = 0;
    nextDaySecTime = std::max(0, nextDaySecTime - 1);
    ShowTime();
}

// ---- the ways

void UIPlayEntrance::OnOpenWorldBtnClick() {
    Close();
    TransitionHelper::ToEarth();
}

void UIPlayEntrance::OnStageModeBtnClick() {
    int bought = GameContext::training ? GameContext::training->resetTimes : 0;
    Enter(stageMode, "关卡试炼", bought, [] {
        UI::Close(PanelName);
        UI::Open(UI::Difficulty_Select);
        AnalyticsSdk::eventCustom("open_training_mode", true);
    }, [] {
        BossTrainCtrl::Instance().TosBuyStageChalCount();
        AnalyticsSdk::BuyTrainCount();
    });
}

void UIPlayEntrance::OnBossModeBtnClick() {
    int bought = GameContext::bossTrainData ? GameContext::bossTrainData->resetTimes : 0;
    Enter(bossMode, "首领试炼", bought, [] {
        UI::Close(PanelName);
        UI::Open(UI::DifficultySelectBossTrain);
        AnalyticsSdk::eventCustom("open_boss_train_mode", true);
    }, [] {
        BossTrainCtrl::Instance().TosBuyChalCount();
        AnalyticsSdk::BuyBossTrainCount();
    });
}

} // namespace Tessar

RECORD(Tessar::UIPlayEntrance)
