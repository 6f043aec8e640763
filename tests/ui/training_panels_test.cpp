// Where the player chooses what to play, and how hard.

#include <ctime>

#include "app/game_context.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "foundation/time_util.h"
#include "guide/boss_train_vo.h"
#include "hall/hub_triggers.h"
#include "platform/core/time.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/text.h"
#include "services/training_vo.h"
#include "tests/support/at_the_server.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/open_trials.h"
#include "tests/support/time_zone.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_difficulty_select.h"
#include "ui/ui_main_func.h"
#include "ui/ui_play_entrance.h"

namespace Tessar {
namespace {

// Each test starts with new records of both trials, so no attempts or wins are left over from
// another one.
struct TrainingPanelsTest : InTheHall {
    TrainingPanelsTest() {
        GameContext::training = std::make_shared<TrainingVo>();
        GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    }
    // Gives an empty text if no message is open. Closing it makes sure that the next call can't
    // read the same message again.
    static std::string Told() { // the message on the screen, which is then closed
        auto dialog = UI::Panel<UIDialog>();
        std::string text = dialog && dialog->IsOpen() ? dialog->tipText->text : "";
        UI::Close(UI::Dialog);
        return text;
    }
};

TEST_F(TrainingPanelsTest, AModeIsEnteredSomeTimesADay) {
    GameContext::worldDifficulty = 0;
    auto panel = UI::Open<UIPlayEntrance>();
    EXPECT_EQ(panel->stageInfo->text, "完成开放城市难度1后解锁");
    panel->OnStageModeBtnClick();
    EXPECT_EQ(Told(), "完成开放城市难度1才可以进入关卡试炼模式");
    panel->OnBossModeBtnClick();
    EXPECT_EQ(Told(), "完成开放城市难度1才可以进入首领试炼模式");

    // The panel is still open, so FreshBtnState has to be called for the changed numbers to show.
    GameContext::worldDifficulty = 1;
    panel->FreshBtnState();
    EXPECT_EQ(panel->stageInfo->text, "可进入次数5/5");
    // All five attempts at the stages are used, so the time until the reset replaces the count.
    // The boss trial has used one of three and still shows 2/3.
    GameContext::training->challengeCount = 5;
    GameContext::bossTrainData->challengeCount = 1;
    panel->FreshBtnState();
    EXPECT_TRUE(panel->stageInfo->text.starts_with("重置时间: ")) << panel->stageInfo->text;
    EXPECT_EQ(panel->bossInfo->text, "可进入次数2/3");
    panel->OnStageModeBtnClick();
    EXPECT_EQ(Told(), "是否花费30钻石回复关卡试炼次数");
    // After three resets no further one is sold, and the question about diamonds gives way to a
    // refusal.
    GameContext::training->resetTimes = 3;
    panel->OnStageModeBtnClick();
    EXPECT_EQ(Told(), "挑战次数已使用完毕");

    std::tm evening = TimeUtil::ToDateTime(ServerTime::GetServerTime());
    evening.tm_hour = 22;
    evening.tm_min = 57;
    evening.tm_sec = 53;
    // The countdown runs to 23:59:59. From 22:57:52.5 that is 1:02:06.5, shown without the
    // fraction as 01:02:06. The half second keeps the reading away from the change of a second, so
    // a few frames more or less don't matter.
    ServerTime::SetLoginServerTime(std::mktime(&evening) * 1000 - 500);
    panel->FreshBtnState();
    EXPECT_EQ(panel->stageInfo->text, "重置时间: 01:02:06");
    platform::time::SetScale(0); // a halted game doesn't stop the day, nor does a machine that sleeps
    Seconds(1);
    EXPECT_EQ(panel->stageInfo->text, "重置时间: 01:02:05");
    // An hour passes between two frames, and a single frame has to be enough to catch up.
    platform::time::PassRealTime(3600);
    Frame();
    EXPECT_EQ(panel->stageInfo->text, "重置时间: 00:02:05");
    platform::time::SetScale(1);
    {
        TimeZone zone(TimeZone::Santiago);
        // The clocks go back at the end of this day, so its last hour comes twice. From the first
        // 23:30 to the second 23:59:59 it is 1:29:59 and not 29:59.
        ServerTime::SetLoginServerTime(1775356200000); // 4 April 2026, the first 23:30
        panel->FreshBtnState();
        EXPECT_EQ(panel->stageInfo->text, "重置时间: 01:29:59");
    }
    ServerTime::SetLoginServerTime(0);

    // The boss trial has attempts left, so there is no message: the choice of difficulty replaces
    // this panel.
    panel->OnBossModeBtnClick();
    EXPECT_FALSE(panel->IsOpen());
    EXPECT_TRUE(UI::IsOpened(UI::DifficultySelectBossTrain));
}

TEST_F(AtTheServer, WhoWaitsForMidnightMayEnterAgain) {
    OpenTrials(server);
    GameContext::worldDifficulty = 1;
    GameContext::training = std::make_shared<TrainingVo>();
    GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    // Uses up the attempts at the server and not in the local records, so the panel can only show
    // it once the server's data has arrived.
    server.ForEachPlayer([](Server::Player& player) {
        player.Game().training->challengeInfo->count = 5;
        player.Game().bossTrain->challengeCount = 3;
    });
    auto panel = UI::Open<UIPlayEntrance>();
    auto show = [&](const std::string& stage, const std::string& boss) {
        // Compares beginnings only, since the countdown behind them goes on while the test waits.
        Wait([&] { return panel->stageInfo->text.starts_with(stage) && panel->bossInfo->text.starts_with(boss); });
    };
    show("重置时间: ", "重置时间: ");
    constexpr int Hours = 25; // that the machine sleeps, so that it is later in the day than before
    // The server and the machine have separate clocks, and both have to be moved by the same time.
    server.PassTime(Hours * 3600 * 1000);
    platform::time::PassRealTime(Hours * 3600);
    show("可进入次数5/5", "可进入次数3/3");
}

TEST_F(TrainingPanelsTest, TheDoorsOfTheHallAskTheSame) {
    // Runs the door's handler directly, without walking the hero into the zone.
    auto go = [](const char* zone) {
        platform::scenes::FindActive(zone)->GetComponentInChildren<TriggerUIHandle>(true)->HandleAction();
    };
    auto stage = [&] { go("home/Training/Zone"); };
    auto boss = [&] { go("home/BossTraining"); };
    GameContext::worldDifficulty = 0;
    stage();
    EXPECT_EQ(Told(), "完成开放城市难度1才可以进入关卡试炼模式");
    boss();
    EXPECT_EQ(Told(), "通过【开放世界-难度1】后可解锁");

    GameContext::worldDifficulty = 1;
    GameContext::training->challengeCount = 5;
    GameContext::bossTrainData->challengeCount = 3;
    stage();
    EXPECT_EQ(Told(), "是否花费30钻石回复关卡试炼次数");
    boss();
    EXPECT_EQ(Told(), "是否花费50钻石回复首领试炼次数");
    EXPECT_FALSE(UI::IsOpened(UI::Difficulty_Select));
    // Four of five attempts leave one, so the door opens the choice instead of asking for
    // diamonds.
    GameContext::training->challengeCount = 4;
    stage();
    EXPECT_TRUE(UI::IsOpened(UI::Difficulty_Select));
}

TEST_F(TrainingPanelsTest, OneMoreThanTheHardestStageThatWasWonIsOpen) {
    // There are six stages with indices 0 to 5, and the panel starts on the hardest open one. Two
    // wins lead to index 2, while 6 and 9 both stop at 5.
    for (auto [won, chosen] : {std::pair(0, 0), {2, 2}, {6, 5}, {9, 5}}) {
        GameContext::training->completeDifficulty = won;
        auto panel = UI::Open<UIDifficultySelect>();
        EXPECT_EQ(panel->selectIndex, chosen);
        for (int i = 0; i < 6; ++i) {
            auto item = panel->_items->At<DifficultyItem>(i);
            EXPECT_EQ(item->lock->activeSelf(), i > won) << i;
            item->Choose();
            // Choosing a locked stage changes nothing. With two wins the indices 0, 1 and 2 are
            // taken in turn, and the clicks on 3, 4 and 5 leave it at 2.
            EXPECT_EQ(panel->selectIndex, std::min(i, won));
        }
        EXPECT_GT(panel->_weaponLayout->Count(), 0) << "awards";
    }
    // Only the first stage has its award taken. The panel opens on index 5, as nine wins are still
    // recorded, and shows the award as open; index 0 belongs to difficulty 1 and shows it as
    // taken.
    GameContext::training->levelInfos = {{1, 3, true}};
    auto panel = UI::Open<UIDifficultySelect>();
    EXPECT_EQ(panel->_awardTitle->text, "通关奖励");
    panel->SetSelect(0);
    EXPECT_EQ(panel->_awardTitle->text, "奖励已领");
}

TEST_F(TrainingPanelsTest, ATrialIsAsHardAsChosenAndCanBeLeft) {
    // Opens the pause menu, reads whether it offers to leave the trial and the game, in this
    // order, and closes it again so that the test can go on.
    auto offersToLeave = [] {
        auto menu = UI::Open<UIMainFunc>();
        std::pair keys(menu->_quitCopyBtn->activeSelf(), menu->_quitBtn->activeSelf());
        UI::Close(UI::MainFunc);
        return keys;
    };
    EXPECT_EQ(offersToLeave(), std::pair(false, true)) << "the game";
    GameContext::training->completeDifficulty = 4;
    auto panel = UI::Open<UIDifficultySelect>();
    // Index 2 is open with four wins, and as indices start at 0 it has to start the dungeon with
    // difficulty 3.
    panel->SetSelect(2);
    panel->OnButtonEnterClick();
    ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
    EXPECT_EQ(SceneMain::Instance().Dungeon->Difficulty(), 3);
    EXPECT_EQ(offersToLeave(), std::pair(true, false)) << "the trial";
}

} // namespace
} // namespace Tessar
