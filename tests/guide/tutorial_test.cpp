// Somebody plays the whole tutorial. He wins every fight at once, follows every hint and walks to whatever waits for him.

#include <gmock/gmock.h>

#include "app/game.h"
#include "app/game_context.h"
#include "app/run.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "enemies/enemy_manager.h"
#include "foundation/player_prefs_util.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_manager.h"
#include "guide/time_line_ctrl.h"
#include "guide/time_line_manager.h"
#include "platform/core/time.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "platform/window/window.h"
#include "tests/support/log_capture.h"
#include "tests/support/stored_data.h"
#include "ui/ui.h"
#include "units/player.h"

namespace Tessar {
namespace {

struct TutorialTest : testing::TestWithParam<bool> {
    bool Skips() const { return GetParam(); }
    GuideManager& Guide() { return GuideManager::Instance(); }
    TimeLineManager& Cutscenes() { return TimeLineManager::Instance(); }
    bool Done(GuideStep step) { return Guide().GetGuideStepState(step); }
    bool FirstTime(GuideStep step) { return Done(step) && told.insert(step).second; }

    void Start(const std::string& more = "") {
        game = std::make_unique<GameRun>(platform::window::Options{}, R"({"needGuide": true, "networkMode": false)" + more + "}");
    }

    // Clicks what the hand points at; a hint about a thing in the world ends with a click anywhere.
    void Click(GuideCtrl& hint) {
        using platform::window::Event;
        auto& props = hint.GuidePropInfo.propsPreParentMap;
        auto target = hint.GuidePropInfo.propPanel.empty() || props.empty() ? nullptr : props[0].first;
        auto* rect = target ? target->place().rect() : nullptr;
        auto place = platform::window::Size() / 2.0f;
        if (rect) {
            auto area = rect->rect();
            place = platform::ui::LocalToScreen(rect, {area.x + area.width / 2, area.y + area.height / 2}).value();
        }
        platform::window::Post({.kind = Event::Kind::PointerDown, .pointer = 1, .position = place});
        game->engine().Frame(1 / 30.0f);
        platform::window::Post({.kind = Event::Kind::PointerUp, .pointer = 1, .position = place});
        game->engine().Frame(1 / 30.0f);
    }

    // What other parts of the game do when their time has come.
    void PlayOthers() {
        if (FirstTime(GuideStep::InToCopy)) Cutscenes().PlayTimeLine(1006, true, true); // back from the dungeon
        if (FirstTime(GuideStep::DefendEenmy5)) Cutscenes().PlayTimeLine(1020, {0, 0, 60}, {0, 180, 0});
        if (Done(GuideStep::OpenCrate) && !Done(GuideStep::OutSpace) && told.insert(GuideStep::OutSpace).second)
            Cutscenes().InvokeCallBackFunction(9003); // out of the ship
        if (FirstTime(GuideStep::DefendEenmy7)) Cutscenes().PlayTimeLine(1018, true, true);
        if (FirstTime(GuideStep::DefendEenmy8)) Cutscenes().PlayTimeLine(1019, {0, 0, 60}, {0, 180, 0});
        if (FirstTime(GuideStep::DefendEenmy10)) UI::OpenMask([this] { Cutscenes().PlayTimeLine(1017, true, true); });
    }

    void WinFights() {
        auto step = Guide().CurBattleGuid;
        if (step == GuideStep::None || Done(step) || UI::IsOpened(UI::BOSS_WARNING)) return;
        EnemyManager::Instance().ClearAllEnemies();
        EnemyManager::Instance().CheckGuideEnemyStep();
    }

    // Each trigger that waits is met by walking into it.
    void WalkToTrigger() {
        auto& stage = SceneMain::Instance().GuideCityScene;
        auto hero = GameContext::hero;
        if (!stage || !stage->EnemyTriggerRoot || !hero || !hero->EnableInput() || hero->IsPringSkill) return;
        for (auto* trigger : stage->EnemyTriggerRoot->Children())
            if (trigger->gameObject()->activeInHierarchy()) return hero->transform()->SetPosition(trigger->position());
    }

    bool AtHome() {
        auto hero = GameContext::hero;
        return GameContext::curScene == SceneType::Hall && Done(GuideStep::BackToHall) && hero && hero->EnableInput() &&
               hero->gameObject()->activeInHierarchy() && !Cutscenes().CurTimelineCtrl;
    }

    void Play() {
        for (int frame = 0; frame < 30 * 240 && !AtHome(); ++frame) {
            game->engine().Frame(1 / 30.0f);
            if (!GameContext::hero || !TimeLineManager::Exist()) continue;
            if (!begun) { // what counts as done is over
                begun = SceneMain::Instance().GuideCityScene != nullptr;
                if (!begun) continue;
                for (int step = 0; step <= static_cast<int>(GuideStep::BackToHall); ++step)
                    if (Done(static_cast<GuideStep>(step))) told.insert(static_cast<GuideStep>(step));
            }
            if (auto& hint = Guide().CurGuide; hint && hint->canHandle) Click(*hint);
            if (auto cutscene = Cutscenes().CurTimelineCtrl) {
                if (played.empty() || played.back() != cutscene->Id) played.push_back(cutscene->Id);
                if (Skips() && UI::IsOpened(UI::UITimeLine)) Cutscenes().SkipTimeLine();
                continue;
            }
            if (Guide().CurGuide || platform::time::Scale() == 0 || UI::IsOpened(UI::UIMASK)) continue;
            WinFights();
            PlayOthers();
            WalkToTrigger();
        }
    }

    // A problem that the log names is one of the tutorial, but for enemies and a panel that are still being made.
    void TearDown() override {
        std::erase_if(log.errors, [](auto& text) {
            return text.find("Prefabs/Monster/") != text.npos || text.find("UIBossWarning") != text.npos;
        });
        EXPECT_THAT(log.errors, testing::IsEmpty());
    }

    LogCapture log;
    StoredData stored;
    std::unique_ptr<GameRun> game;
    std::set<GuideStep> told; // steps after which the player has done his part
    bool begun = false;
    std::vector<int> played;
};

TEST_P(TutorialTest, LeadsFromTheFirstCutsceneToAFreeHeroInTheHall) {
    Start();
    Play();
    EXPECT_TRUE(AtHome()) << "stuck after cutscene " << (played.empty() ? 0 : played.back()) << " in battle "
                          << static_cast<int>(Guide().CurBattleGuid);
    EXPECT_EQ(platform::time::Scale(), 1);
    EXPECT_LT(std::abs(GameContext::hero->transform()->position().z), 12) << "outside the hall";
    if (Skips()) EXPECT_THAT(played, testing::ElementsAre(1001, 1002, 1003, 1005, 1006, 1020, 1011, 1013, 1018, 1019, 1015,
                                                          1016, 1017, 1021));
    else EXPECT_THAT(played, testing::ElementsAre(1001, 1002, 1003, 1005, 1006, 1020, 1007, 1008, 1009, 1010, 1011, 1012,
                                                  1013, 1018, 1019, 1014, 1015, 1016, 1017, 1021));
}

// Broken off and resumed: each stage begins by itself.
TEST_P(TutorialTest, GoesOnFromTheLastStage) {
    Start(R"(, "GuideStep": "DefendEenmy8")");
    Play();
    EXPECT_TRUE(AtHome());
    EXPECT_EQ(played.front(), 1015);
}

// Home by another way, while he may not even walk.
TEST_P(TutorialTest, WhoLeavesInTheMiddleOfAFightIsFreeAtHome) {
    Start();
    auto fights = [&] { return Guide().CurBattleGuid == GuideStep::DefendEenmy1; };
    for (int frame = 0; frame < 900 && !(fights() && (Skips() || Done(GuideStep::Attack))); ++frame) {
        game->engine().Frame(1 / 30.0f);
        if (auto& hint = Guide().CurGuide; hint && hint->canHandle) Click(*hint);
    }
    ASSERT_TRUE(fights());
    TransitionHelper::ToHall();
    Play();
    EXPECT_TRUE(AtHome());
    EXPECT_FALSE(GameContext::hero->IsPringSkill);
    EXPECT_FALSE(SceneMain::Instance().GuideCityScene) << "the stage stands in the hall";
    log.errors.clear(); // the last cutscene wasn't made in advance
}

INSTANTIATE_TEST_SUITE_P(WatchingAndSkipping, TutorialTest, testing::Bool());

} // namespace
} // namespace Tessar
