/*
 * Shows how many entries the two trials have left today, and leads to the three ways to play. Open
 * draws the counts at hand and then has both trials refresh. From there OnFrame keeps the
 * countdown going and starts over when the server's day changes.
 */
#include "ui/ui_play_entrance.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

#include "app/transition_helper.h"
#include "foundation/time_util.h"
#include "net/server_time.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/trial.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

constexpr platform::Color White(1, 1, 1, 1), Red(1, 0, 0, 1), Green(0, 1, 0, 1);

void Show(platform::Text& info, const std::string& text, const platform::Color& color) {
    info.text = text;
    info.color = color;
}

} // namespace

void UIPlayEntrance::Open() {
    UIBehaviour::Open();
    FreshBtnState();
    AskAgain();
}

// ---- what is left today

void UIPlayEntrance::AskAgain() {
    for (auto* trial : {&Trial::Stage, &Trial::Boss}) trial->Refresh();
}

void UIPlayEntrance::FreshBtnState() {
    // One second before midnight, so the countdown reaches zero within the day. At 22:57:54 there
    // are 3725 seconds left, shown as 01:02:05.
    lastSecond = TimeUtil::NextMidnight(ServerTime::GetServerTime()) - 1000;
    // Has to be set before ShowEntries, whose text for a used-up trial reads it.
    nextDaySecTime = SecondsLeft();
    Show(*worldInfo, "每日0点重置城市关卡", White);
    ShowEntries(*stageInfo, Trial::Stage);
    ShowEntries(*bossInfo, Trial::Boss);
}

void UIPlayEntrance::ShowEntries(platform::Text& info, const Trial& trial) const {
    int entries = trial.Entries();
    switch (trial.Bar()) {
    // With 3 entries and 1 used this reads 2/3.
    case TrialBar::None: return Show(info, fmt::format("可进入次数{}/{}", entries - trial.Used(), entries), Green);
    case TrialBar::Locked: return Show(info, "完成开放城市难度1后解锁", White);
    case TrialBar::UsedUp: return Show(info, "重置时间: " + GetSecondString(), Red);
    }
}

int UIPlayEntrance::SecondsLeft() const {
    // Stays at zero through the day's last second instead of going negative.
    return static_cast<int>(std::max<int64_t>(lastSecond - ServerTime::GetServerTime(), 0) / 1000);
}

std::string UIPlayEntrance::GetSecondString() const { return TimeUtil::ConvertTime(nextDaySecTime); }

void UIPlayEntrance::OnFrame() {
    // FreshBtnState moves lastSecond on to the next midnight, so this runs once for each new day
    // and not in every frame after it.
    if (ServerTime::GetServerTime() >= lastSecond + 1000) { // a new day
        FreshBtnState();
        return AskAgain();
    }
    int left = SecondsLeft();
    // Stores the new value and compares the old one, so the texts are built once a second and not
    // every frame.
    if (std::exchange(nextDaySecTime, left) == left) return;
    ShowEntries(*stageInfo, Trial::Stage);
    ShowEntries(*bossInfo, Trial::Boss);
}

// ---- the ways

void UIPlayEntrance::OnOpenWorldBtnClick() {
    Close();
    TransitionHelper::ToEarth();
}

void UIPlayEntrance::OnStageModeBtnClick() {
    // The panel closes inside the callback, so it stays open for as long as Enter hasn't called
    // it.
    Trial::Stage.Enter([] {
        UI::Close(PanelName);
        UI::Open(UI::Difficulty_Select);
        AnalyticsSdk::eventCustom("open_training_mode", true);
    });
}

void UIPlayEntrance::OnBossModeBtnClick() {
    Trial::Boss.Enter([] {
        UI::Close(PanelName);
        UI::Open(UI::DifficultySelectBossTrain);
        AnalyticsSdk::eventCustom("open_boss_train_mode", true);
    });
}

} // namespace Tessar

RECORD(Tessar::UIPlayEntrance)
