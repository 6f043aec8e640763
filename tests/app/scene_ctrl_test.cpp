/*
 * Feeds server answers about training stages and bought entries straight into SceneCtrl and checks
 * what they change. The results land in shared places: the training record in GameContext, gold
 * and diamonds in PackageMgr, and the award listener registered at the controller. An answer that
 * is incomplete or refused must leave these as they were and log an error instead.
 */
#include "app/scene_ctrl.h"

#include <gmock/gmock.h>

#include "app/game_context.h"
#include "net/net_proxy.h"
#include "net/proto/dungeon_generated.h"
#include "services/common_award_vo.h"
#include "services/package_mgr.h"
#include "services/training_vo.h"
#include "tests/support/log_capture.h"
#include "tests/support/message.h"
#include "tests/support/world.h"

namespace Tessar {
namespace {

struct SceneCtrlTest : testing::Test {
    // The record is global and one test clears it, so each test begins with a fresh one.
    SceneCtrlTest() { GameContext::training = std::make_shared<TrainingVo>(); }

    void Complete(int difficulty, int star, bool awardGet, int awardGold) {
        Proto::CompleteTrainingTocT toc;
        toc.levelInfo = std::make_unique<Proto::TrainingLevelPoT>();
        toc.levelInfo->difficulty = difficulty;
        toc.levelInfo->star = star;
        toc.levelInfo->awardGet = awardGet;
        // Without gold the answer carries neither award nor update. With gold the update holds the
        // new total, not the difference: 50 gives 100 + 50 = 150, whatever the bag held before.
        if (awardGold) {
            toc.award = std::make_unique<Proto::AwardPoT>();
            toc.award->gold = awardGold;
            toc.update = std::make_unique<Proto::UpdateItemPoT>();
            toc.update->gold = 100 + awardGold;
        }
        ctrl.TocCompleteTraining(Message<Proto::CompleteTrainingToc>(toc));
    }

    World world;
    LogCapture log;
    // There is one controller for the whole program, so a listener that captures locals of a test
    // has to be unregistered before the test ends.
    SceneCtrl& ctrl = SceneCtrl::Instance();
};

TEST_F(SceneCtrlTest, ACompletedStageIsRecordedOnceAndPaid) {
    int answers = 0, first = 0, second = 0;
    SceneCtrl::AwardListener one = [&](const CommonAwardVo& award) {
        ++answers;
        first += award.gold;
    };
    SceneCtrl::AwardListener two = [&](const CommonAwardVo& award) { second += award.gold; };
    PackageMgr::Instance().gold = 1;

    ctrl.ResigterGetTrainAction(one);
    Complete(2, 3, false, 0);
    EXPECT_EQ(PackageMgr::Instance().gold, 1) << "no award, no change";
    // The listener is called even when there is nothing to pay.
    EXPECT_EQ(answers, 1) << "he waits for his way home";

    ctrl.ResigterGetTrainAction(two);
    // Registering the second listener has replaced the first. Taking the first one away now must
    // not remove the second.
    ctrl.UnResigterGetTraninAction(one); // no longer there
    Complete(2, 1, true, 50);
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 50);
    EXPECT_EQ(PackageMgr::Instance().gold, 150);
    ASSERT_EQ(GameContext::training->levelInfos.size(), 1u);
    // The second answer came with one star, but three were recorded before. Only awardGet is
    // brought up to date, and no second record is added.
    EXPECT_EQ(GameContext::training->levelInfos[0].star, 3) << "stars stay as first recorded";
    EXPECT_TRUE(GameContext::training->levelInfos[0].awardGet);

    ctrl.UnResigterGetTraninAction(two);
    Complete(2, 1, true, 50);
    // Nobody listens any more, so the third answer doesn't raise the sum.
    EXPECT_EQ(second, 50);
}

TEST_F(SceneCtrlTest, AnAnswerWithoutItsRecordChangesNothing) {
    GameContext::training->challengeCount = 4;
    PackageMgr::Instance().diamond = 7;
    Proto::BuyTrainingChallengeCountTocT bought;
    bought.leftDiamond = 1;
    ctrl.TocBuyTrainChallengeCount(Message<Proto::BuyTrainingChallengeCountToc>(bought));
    ctrl.TocCompleteTraining(Message<Proto::CompleteTrainingToc>({}));
    // One error for each answer: the purchase lacks its challengeInfo and the completed stage its
    // levelInfo.
    EXPECT_EQ(log.errors.size(), 2u);

    bought.challengeInfo = std::make_unique<Proto::ChallengeInfoPoT>();
    GameContext::training = nullptr; // before the login
    // This time the answer is complete but there is no record to write to. The diamonds must stay
    // at 7 instead of becoming 1, so the check has to come before any change.
    ctrl.TocBuyTrainChallengeCount(Message<Proto::BuyTrainingChallengeCountToc>(bought));
    EXPECT_EQ(log.errors.size(), 3u);
    EXPECT_EQ(PackageMgr::Instance().diamond, 7);
}

TEST_F(SceneCtrlTest, ABoughtEntryCountsAndIsPaid) {
    Proto::BuyTrainingChallengeCountTocT bought;
    bought.leftDiamond = 30;
    bought.challengeInfo = std::make_unique<Proto::ChallengeInfoPoT>();
    bought.challengeInfo->count = 2;
    // Larger than 32 bits can hold, so a time cut short on its way would be noticed.
    bought.challengeInfo->time = 1LL << 40;
    bought.challengeInfo->resetTimes = 1;
    ctrl.TocBuyTrainChallengeCount(Message<Proto::BuyTrainingChallengeCountToc>(bought));
    EXPECT_EQ(PackageMgr::Instance().diamond, 30);
    EXPECT_EQ(GameContext::training->challengeCount, 2);
    EXPECT_EQ(GameContext::training->challengeCountTime, 1LL << 40);
    EXPECT_EQ(GameContext::training->resetTimes, 1);

    bought.result = Proto::BuyTrainingChallengeCountResultPo::DiamondNotEnough;
    // A refused purchase still carries a count of diamonds. It must be ignored, or the 30 would
    // become 0.
    bought.leftDiamond = 0;
    ctrl.TocBuyTrainChallengeCount(Message<Proto::BuyTrainingChallengeCountToc>(bought));
    EXPECT_EQ(PackageMgr::Instance().diamond, 30);
    EXPECT_TRUE(log.HasError("购买挑战次数失败：DiamondNotEnough"));
}

} // namespace
} // namespace Tessar
