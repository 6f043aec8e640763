// Tutorial and boss training with the local server, by keys and touches.

#include "app/players/human_player.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "foundation/player_prefs_util.h"
#include "guide/boss_train_helper.h"
#include "guide/boss_train_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_manager.h"
#include "net/proto/records_generated.h"
#include "platform/core/random.h"
#include "services/item_vo.h"
#include "services/login_ctrl.h"
#include "services/package_mgr.h"
#include "tests/support/at_the_server.h"
#include "tests/support/open_trials.h"
#include "ui/ui.h"

namespace Tessar {
namespace {

// Base for play against the local server; one flag tells both the base and the game's config
// whether the tutorial is on. Seed and config are set before the login is handed over. The
// constructor then plays until a hero exists, but for a minute at most and without checking the
// result.
struct OnlineTest : AtTheServer {
    explicit OnlineTest(bool tutorial = false) : AtTheServer(tutorial), player([this] { Frame(); }) {
        platform::random::Seed(1);
        player.skips = true;
        Game::Instance().config.needGuide = tutorial;
        Login::LoginCtrl::Instance().TocGameLogin(login);
        player.PlayUntil([] { return GameContext::hero != nullptr; }, 1); // each account has its own
        hero = GameContext::hero;
    }
    // The scene alone isn't enough, as the hero may still be hidden, masked or without input.
    static bool IsFree(SceneType scene) {
        auto hero = GameContext::hero;
        return GameContext::curScene == scene && hero && hero->EnableInput() &&
               hero->gameObject()->activeInHierarchy() && !UI::IsOpened(UI::UIMASK);
    }
    HumanPlayer player;
};

struct OnlineTutorialTest : OnlineTest {
    OnlineTutorialTest() : OnlineTest(true) {}
};

// The pet lies in his pack by then. And he can't wait to go on.
TEST_F(OnlineTutorialTest, LeadsHomeWithAPetInHandAlsoHimWhoQuitsAtTheLastLesson) {
    auto& guide = GuideManager::Instance();
    // PlayUntil asks this before each round, so it stops with the lesson on the screen and not yet
    // answered.
    auto lastLesson = [&] { return guide.CurGuide && guide.CurGuide->GuideStep == GuideStep::EquipPet; };
    ASSERT_TRUE(player.PlayUntil(lastLesson, 60)) << "in battle " << static_cast<int>(guide.CurBattleGuid);
    TransitionHelper::ToStart();
    Seconds(3);
    LogIn();
    Login::LoginCtrl::Instance().TocGameLogin(login);
    // The fixture holds the key itself here, since player isn't running. It is let go whether or
    // not the cutscene came, as EXPECT_TRUE doesn't end the test.
    Key(Hands::KeyW, true);
    auto begun = [] { return TimeLineManager::Instance().CurTimelineCtrl != nullptr; };
    EXPECT_TRUE(FramesUntil(20, begun)) << "the stage doesn't begin anew";
    Key(Hands::KeyW, false);

    auto fights = [&] { return guide.CurBattleGuid == GuideStep::DefendEenmy9; };
    auto done = [&] { return guide.GetGuideStepState(GuideStep::BackToHall) && IsFree(SceneType::Hall); };
    ASSERT_TRUE(player.PlayUntil(fights, 5)) << "nothing is left to do there";
    ASSERT_TRUE(player.PlayUntil(done, 10)) << "in battle " << static_cast<int>(guide.CurBattleGuid);
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::GUIDESCENE), 1) << "the server doesn't know";
    EXPECT_THAT(GameContext::hero->WeaponCtrl->GetWeaponIds(), testing::Contains(GameConst::GuidePetWeaponId));
}

struct OnlineTrainingTest : OnlineTest {
    // The order counts: the hero is fetched anew once the hall is reached, the buff comes before
    // FullHp so that he is filled up to the raised maximum, and the entry opens last.
    OnlineTrainingTest() {
        player.PlayUntil([] { return IsFree(SceneType::Hall); }, 1);
        hero = GameContext::hero;
        GameContext::worldDifficulty = 1;
        OpenTrials(server);
        Give(Buff::BuffType::ST_HpMax, {"5000"}); // he has trained for long
        hero->FullHp();
        BossTrainHelper::OpenEntry();
    }
    static BossTrainScene* Training() { return SceneMain::Instance().BossTrainScene.get(); }
    // False outside the training, where Training() is null.
    static bool StandsIn(int room) { return Training() && Training()->curRoom->Data.index == room; }
};

TEST_F(OnlineTrainingTest, LeadsFromFightToFightAndHomeWithTheRewards) {
    int gold = PackageMgr::Instance().gold;
    ASSERT_TRUE(player.PlayUntil([] { return StandsIn(6); }, 30));
    ASSERT_TRUE(player.PlayUntil([] { return IsFree(SceneType::Hall); }, 2)) << "no way home";
    // Three rewards of 300: who came with 100 goes home with 1000.
    EXPECT_EQ(PackageMgr::Instance().gold, gold + 3 * 300);
    // A new login, so that the run is read from the server's answer and not from the game's own
    // state.
    LogIn();
    auto* run = login.As<Proto::GameLoginToc>().gameData()->bossTrain();
    EXPECT_EQ(run->maxCompleteDifficulty(), 1);
    EXPECT_EQ(run->challengeCount(), 1);
}

TEST_F(OnlineTrainingTest, GoesOnAtTheNextLoginWhereItWasBrokenOff) {
    ASSERT_TRUE(player.PlayUntil([] { return StandsIn(3); }, 15)); // in the middle of the second fight
    // The condition never holds, so this just plays on for three seconds, and its result doesn't
    // matter.
    player.PlayUntil([] { return false; }, 0.05f);
    LogIn();
    Login::LoginCtrl::Instance().TocGameLogin(login);
    Seconds(2);
    ASSERT_TRUE(player.PlayUntil([] { return IsFree(SceneType::BossTrain); }, 1));
    // He resumes in room 2, whose reward is taken, and not in 3, where he stopped. As Goal goes by
    // index, the way to 4 leads through 3 again.
    EXPECT_TRUE(StandsIn(2));
    EXPECT_TRUE(Training()->RoomAt(1)->Data.complete);
    EXPECT_TRUE(Training()->RoomAt(2)->Data.awardGet);
    EXPECT_TRUE(player.PlayUntil([] { return StandsIn(4); }, 15)) << "the fight can't be won any more";
}

} // namespace
} // namespace Tessar
