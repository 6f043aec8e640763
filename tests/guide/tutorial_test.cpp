// Somebody plays the whole tutorial, by keys and touches alone.

#include "app/data/data_loader.h"
#include "app/data/difficulty_tables.h"
#include "app/data/enemy_config.h"
#include "app/players/human_player.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "combat/effects/buff.h"
#include "combat/effects/buff_factory.h"
#include "combat/property.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_ctrl.h"
#include "guide/guide_manager.h"
#include "guide/time_line_ctrl.h"
#include "guide/time_line_manager.h"
#include "platform/core/random.h"
#include "platform/render/camera.h"
#include "platform/window/window.h"
#include "tests/support/at_the_server.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"

namespace Tessar {
namespace {

// Runs the game against a server of its own. Begin starts both anew; Play lets the person go on
// until AtHome holds or the time runs out, and notes in played and idle what he saw. Play itself
// fails nothing, so a test has to check AtHome afterwards, with Place as the message.
struct TutorialTest : WholeGame, testing::WithParamInterface<bool> { // whether he skips what he can, and is careless
    bool Hurries() const { return GetParam(); }
    GuideManager& Guide() { return GuideManager::Instance(); }
    bool Done(GuideStep step) { return Guide().GetGuideStepState(step); }

    // Always the same game.
    void Begin(const std::string& more = "") {
        server.reset();
        // more goes into the JSON before its closing brace and so has to begin with a comma.
        Start(R"({"needGuide": true, "networkMode": true)" + more + "}");
        server = std::make_unique<Server::GameServer>(Server::GameServer::Settings{.tutorial = true},
                                                      Server::Tables::Read());
        Frame();
        LogInto(*server, *this);
        // Seeded after the login, so that random numbers drawn on the way there don't alter the
        // play.
        platform::random::Seed(1);
        player = std::make_unique<HumanPlayer>([this] { game->engine().Frame(frameLength); });
        player->skips = player->careless = Hurries();
    }

    bool AtHome() {
        auto hero = GameContext::hero;
        return GameContext::curScene == SceneType::Hall && Done(GuideStep::BackToHall) && hero && hero->EnableInput() &&
               hero->gameObject()->activeInHierarchy() && !TimeLineManager::Instance().CurTimelineCtrl;
    }

    void Play(float minutes = 60) {
        // The limit counts calls of Frame, 108000 for an hour; a call with a tap or a drag takes
        // more than one frame.
        for (int frame = 0; frame < 30 * 60 * minutes && !AtHome(); ++frame) {
            player->Frame();
            auto cutscene = TimeLineManager::Exist() ? TimeLineManager::Instance().CurTimelineCtrl : nullptr;
            // Recorded only when it changes: a cutscene that lasts 100 rounds gives one entry. The
            // test for an empty list comes first, as back() needs an element.
            if (cutscene && (played.empty() || played.back() != cutscene->Id)) played.push_back(cutscene->Id);
            idle += SeesIdleBoss() ? frameLength : 0;
        }
        player->LetGo();
    }

    // One whom he could shoot at to no avail, as his fight hasn't begun.
    static bool SeesIdleBoss() {
        auto hero = GameContext::hero;
        auto hud = UI::Panel<UIHUD>();
        if (GameContext::curScene != SceneType::Guide || !hero || !hero->EnableInput() || !hud) return false;
        return std::ranges::any_of(EnemyManager::Instance().GetAliveEnemies(), [&](auto& enemy) {
            // Whoever isn't a Boss_Common comes out of the cast as null and is passed over.
            auto boss = platform::RefCast<Boss_Common>(enemy);
            return boss && !boss->Sensitize && hud->CheckIsInScreen(boss->transform()->position());
        });
    }

    std::string Place() {
        auto hero = GameContext::hero;
        auto at = hero ? hero->transform()->position() : platform::Vector3(0);
        return fmt::format("stuck after cutscene {} in battle {} at {:.1f} {:.1f}, scene {}, {} deaths",
                           played.empty() ? 0 : played.back(), static_cast<int>(Guide().CurBattleGuid), at.x, at.z,
                           static_cast<int>(GameContext::curScene), player->deaths);
    }

    std::unique_ptr<Server::GameServer> server;
    std::unique_ptr<HumanPlayer> player;
    // Begin leaves this and idle as they are, so a test that begins several times has to clear it.
    std::vector<int> played;
    float idle = 0; // seconds that he saw such a boss
    float frameLength = 1 / 30.0f;
};

TEST_P(TutorialTest, LeadsFromTheFirstCutsceneToAFreeHeroInTheHall) {
    Begin();
    Play();
    EXPECT_TRUE(AtHome()) << Place();
    EXPECT_TRUE(Done(GuideStep::InlayPart1)) << "nobody showed him what parts are for";
    EXPECT_EQ(platform::time::Scale(), 1);
    EXPECT_LT(std::abs(GameContext::hero->transform()->position().z), 12) << "outside the hall";
    EXPECT_LT(idle, 0.3f) << "a boss stood there and let himself be shot at";
    // ElementsAre wants the whole list in this order. Who hurries misses six: 1007 to 1010, 1012
    // and 1014.
    if (Hurries())
        EXPECT_THAT(played, testing::ElementsAre(1001, 1002, 1003, 1005, 1006, 1020, 1011, 1013, 1018, 1019, 1015, 1016,
                                                 1017, 1021));
    else
        EXPECT_THAT(played, testing::ElementsAre(1001, 1002, 1003, 1005, 1006, 1020, 1007, 1008, 1009, 1010, 1011, 1012,
                                                 1013, 1018, 1019, 1014, 1015, 1016, 1017, 1021));
}

// Home by another way, while he may not even walk.
TEST_P(TutorialTest, WhoLeavesInTheMiddleOfAFightIsFreeAtHome) {
    Begin();
    auto fights = [&] { return Guide().CurBattleGuid == GuideStep::DefendEenmy1; };
    // Who hurries leaves as soon as the fight has begun; who watches first finishes the Attack
    // lesson. The loop ends after 900 rounds at the latest, and the check below catches a fight
    // that never came.
    for (int frame = 0; frame < 900 && !(fights() && (Hurries() || Done(GuideStep::Attack))); ++frame) player->Frame();
    ASSERT_TRUE(fights());
    auto easy = DataLoader::Instance().GetEnemyDifficulty(21); // of the first room in the tutorial's dungeon
    // hpPct is added to 100 percent: 200 points with -40 would become 200 * 60 / 100 = 120. The
    // tolerance of 1 leaves room for rounding.
    for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList())
        EXPECT_NEAR(enemy->propertyMgr->UnitProperty.hpMax,
                    enemy->GetEnemyData()->enemyProperty.enemyHp * (100 + easy->hpPct) / 100, 1);
    TransitionHelper::ToHall();
    Play();
    EXPECT_TRUE(AtHome()) << Place();
    EXPECT_FALSE(GameContext::hero->IsPringSkill);
    EXPECT_FALSE(SceneMain::Instance().GuideCityScene) << "the stage stands in the hall";
    // Exactly one error is expected on this way home; none at all, or a second one, fails the
    // test.
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("TimeLine_1021没有缓存")))
        << "the last cutscene wasn't made in advance";
}

INSTANTIATE_TEST_SUITE_P(WatchingAndSkipping, TutorialTest, testing::Bool());

// Broken off and resumed: each stage begins by itself, and leads home.
struct Resumption {
    const char* finished; // his last step
    int firstCutscene;
};
// A type of its own, because tests are instantiated by suite: these run only with true, the ones
// above with both values.
struct ResumedTutorialTest : TutorialTest {};

TEST_P(ResumedTutorialTest, LeadsHomeFromEachStage) {
    constexpr Resumption Stages[] = {
        {"InlayPart1", 1005}, {"DefendEenmy5", 1011}, {"OutSpace", 1013}, {"DefendEenmy8", 1015}};
    for (auto& stage : Stages) {
        SCOPED_TRACE(stage.finished);
        played.clear();
        // The old player goes before Begin replaces the game he plays. played is cleared as well,
        // so that front() below is the first cutscene of this stage.
        player = nullptr;
        Begin(fmt::format(R"(, "GuideStep": "{}")", stage.finished));
        Play();
        EXPECT_TRUE(AtHome()) << Place();
        EXPECT_EQ(played.empty() ? 0 : played.front(), stage.firstCutscene);
    }
}

// The game stands still until he has understood it.
TEST_P(ResumedTutorialTest, TheLessonOfTheFireKeyShowsWhomToShootInFramesOfAnyLength) {
    for (float length : {1 / 30.0f, 0.25f}) {
        // Sets the field and names it in the trace at once. A length of 0.25 means four frames a
        // second.
        SCOPED_TRACE(frameLength = length);
        player = nullptr;
        Begin();
        // Stops with the hint still unanswered, since the next Frame could already tap it away.
        for (int frame = 0; frame < 900 && !Guide().CurGuide; ++frame) player->Frame();
        ASSERT_TRUE(Guide().CurGuide && Guide().CurGuide->GuideStep == GuideStep::Attack);
        auto enemies = EnemyManager::Instance().GetAliveEnemyList();
        EXPECT_EQ(enemies.size(), 3u);
        auto window = platform::window::Size();
        for (auto& enemy : enemies) {
            auto seen = platform::Camera::Main()->WorldToScreen(enemy->transform()->position());
            EXPECT_TRUE(seen.x > 0 && seen.x < window.x && seen.y > 0 && seen.y < window.y) << seen.x << " " << seen.y;
        }
    }
}

TEST_P(ResumedTutorialTest, EnemiesFollowWhoRunsAwayAlongTheStreet) {
    Begin(R"(, "GuideStep": "InlayPart1")");
    auto fights = [&] { return Guide().CurBattleGuid == GuideStep::DefendEenmy4 && GameContext::hero->EnableInput(); };
    ASSERT_TRUE(player->PlayUntil(fights, 2));
    player->LetGo();
    auto hero = GameContext::hero;
    // He stands still later while they come for him, and must not die of it.
    Buff::BuffHelper::AddPermanentBuff(Buff::BuffType::ST_Invincible, {}, nullptr, hero);
    // Gives 0 when nobody is alive, so the check for more than 35 also shows that somebody is left
    // to follow.
    auto furthest = [&] {
        float most = 0;
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemies())
            most = std::max(most, platform::Distance(enemy->transform()->position(), hero->transform()->position()));
        return most;
    };
    constexpr float Step = 0.3f; // in a frame: faster than any of them
    // He is moved by hand, so the 45 take about 150 frames. Then he stays where he is while they
    // have to catch up to within 11.
    for (float z = 0; z < 45; z += Step) {
        hero->transform()->SetPosition({0, 0, z});
        Frame();
    }
    EXPECT_GT(furthest(), 35);
    EXPECT_TRUE(FramesUntil(30, [&] { return furthest() < 11; })) << furthest() << " away";
}

INSTANTIATE_TEST_SUITE_P(Skipping, ResumedTutorialTest, testing::Values(true));

} // namespace
} // namespace Tessar
