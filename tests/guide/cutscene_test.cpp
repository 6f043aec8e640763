/*
 * Plays cutscenes, hints and tutorial stages frame by frame and checks what a player would notice.
 * A cutscene's asset is loaded before it is played by its id. The manager then holds its
 * controller until it ends, and a map of callbacks says what follows each id. A hint stops time
 * and borrows a button or a thing from the world for its own panel, and its end must give both
 * back. Clock, panels and hero are shared, so whatever a test stops or holds has to be released
 * again.
 */
#include <set>

#include "app/audio_manager.h"
#include "app/camera_controller.h"
#include "app/effect_manager.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "guide/guide_city_scene.h"
#include "guide/guide_ctrl.h"
#include "guide/guide_finds.h"
#include "guide/guide_manager.h"
#include "guide/time_line_clips.h"
#include "guide/time_line_ctrl.h"
#include "guide/time_line_manager.h"
#include "platform/audio/audio.h"
#include "platform/cameras/camera_driver.h"
#include "platform/cameras/virtual_camera.h"
#include "platform/prefs/paths.h"
#include "platform/render/camera.h"
#include "platform/sequence/director.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/text.h"
#include "platform/ui/touch_point.h"
#include "services/item_vo.h"
#include "services/package_mgr.h"
#include "tests/support/heard.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/item.h"
#include "ui/ui.h"
#include "ui/ui_click_listener.h"
#include "ui/ui_main.h"

namespace Tessar {
namespace {

// The ids are written out because they have a gap: 1004 is not among them.
constexpr int AllCutscenes[] = {1001, 1002, 1003, 1005, 1006, 1007, 1008, 1009, 1010, 1011,
                                1012, 1013, 1014, 1015, 1016, 1017, 1018, 1019, 1020, 1021};

struct CutsceneTest : InTheHall {
    // A hint would stop time in the middle of a cutscene, so hints are off here. The fixture for
    // hints turns them on.
    CutsceneTest() { GameContext::game->config.needGuide = false; }

    TimeLineManager& Cutscenes() { return TimeLineManager::Instance(); }
    // Loads the asset first, then plays it with arguments that let it replace a running cutscene,
    // which the defaults of PlayTimeLine do not.
    void Play(int id, bool hideUI = true) {
        Cutscenes().AddTempTimeLineAsset(id);
        Cutscenes().PlayTimeLine(id, true, true, nullptr, hideUI);
    }
    bool Ends() {
        return FramesUntil(13, [&] {
            auto current = Cutscenes().CurTimelineCtrl;
            // Some cutscenes pause until the player touches the screen. Without this they would
            // never end, and the wait would run out and give false.
            if (current && current->Director->IsPaused() && Cutscenes().CanTouchResume) current->ResumeTimeLine();
            return !current;
        });
    }
    // Puts a counter in place of what the story does after this cutscene. It is held by reference
    // and must outlive the entry in the map.
    void FollowWith(int id, int& count) {
        Cutscenes().timeLineCallBackMap[id] = [&count] { ++count; };
    }
    // Clicks the real button, which comes a little after the start. Callers let about 0.4 s pass
    // first.
    void Skip() {
        UI::Get(UI::UITimeLine)->transform()->Find("SkipBtn")->gameObject()->GetComponent<platform::Button>()->Click();
    }
};

// Looks at every cutscene from its first to its last clip.
TEST_F(CutsceneTest, EveryCutscenePlaysToItsEnd) {
    // With the callbacks gone, the end of one cutscene does not start the next one of the story.
    Cutscenes().timeLineCallBackMap.clear();
    for (int id : AllCutscenes) {
        SCOPED_TRACE(id);
        Play(id);
        ASSERT_TRUE(Cutscenes().CurTimelineCtrl);
        EXPECT_FALSE(Cutscenes().CurTimelineCtrl->cameraTrackOutput.empty()) << "nobody films it";
        EXPECT_TRUE(Ends()) << "it never ends";
        // Also clears away one that did not end, so that it cannot disturb the next id.
        Cutscenes().CutDownTimeLine();
        Cutscenes().ClearTempTimeLine();
        EXPECT_THAT(log.TakeErrors(), testing::IsEmpty());
    }
    EXPECT_TRUE(UI::IsOpened(UI::MAIN)) << "the panels stayed hidden";
}

// The story behind it needs the stage.
TEST_F(CutsceneTest, OneThatIsTriedWithoutItsStageEndsAllTheSame) {
    ASSERT_FALSE(SceneMain::Instance().GuideCityScene);
    Play(1005);
    EXPECT_TRUE(Ends());
    // The missing stage costs one error and no more: the cutscene still ends, and the hero is back
    // in the scene.
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("GuideCityScene")));
    EXPECT_TRUE(GameContext::hero->gameObject()->activeInHierarchy());
}

TEST_F(CutsceneTest, MovesInStepsOfGameTimeAndStandsStillWithIt) {
    Play(1005);
    auto director = Cutscenes().CurTimelineCtrl->Director;
    for (int i = 0; i < 4; ++i) game->engine().Frame(0.016f);
    EXPECT_NEAR(director->time, 0.066f, 1e-5f);
    for (int i = 0; i < 2; ++i) game->engine().Frame(0.05f);
    EXPECT_NEAR(director->time, 0.166f, 1e-5f) << "in slow motion on slow machines";
    // With game time at a stand the director must not move, although a frame goes by. The scale is
    // shared, so it is put back to 1 below.
    platform::time::SetScale(0);
    Frame();
    EXPECT_NEAR(director->time, 0.166f, 1e-5f);
    platform::time::SetScale(1);
}

TEST_F(CutsceneTest, OnlyAForcedOneReplacesAnotherAndWhatFollowsRunsOnceForEachEnd) {
    int first = 0, second = 0;
    FollowWith(1007, first);
    FollowWith(1008, second);
    Play(1007);
    Cutscenes().PlayTimeLine(1008);
    // Refused, since 1007 is still playing: an error is logged and the running cutscene stays.
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre("TimeLine_1007正在播放"));
    EXPECT_EQ(Cutscenes().CurTimelineCtrl->Id, 1007);
    Play(1008);
    EXPECT_EQ(first, 0) << "a cutscene cut short told its end";
    Cutscenes().StopTimeLine();
    EXPECT_EQ(second, 1);
    Cutscenes().StopTimeLine();
    // Each call of StopTimeLine tells the end of 1008 once more, although nothing was played in
    // between.
    EXPECT_EQ(second, 2);
}

TEST_F(CutsceneTest, TheSkipButtonComesSoonAndGoesWithTheCutscene) {
    int followed = 0;
    // The counter hangs on 1010 although 1008 is played. A skip passes over the rest of the chain
    // and runs what follows its last link.
    FollowWith(1010, followed);
    Play(1008);
    Frame();
    EXPECT_FALSE(UI::IsOpened(UI::UITimeLine));
    Seconds(0.4f);
    ASSERT_TRUE(UI::IsOpened(UI::UITimeLine));
    // Time stands still when the key comes. The skip has to work all the same and set the clock
    // going again.
    platform::time::SetScale(0);
    constexpr int Escape = 41;
    Key(Escape, true);
    Frame();
    EXPECT_EQ(platform::time::Scale(), 1);
    EXPECT_FALSE(UI::IsOpened(UI::UITimeLine));
    // What follows does not run in the frame of the skip but a short while later.
    EXPECT_EQ(followed, 0);
    Seconds(0.3f);
    EXPECT_EQ(followed, 1) << "the rest of its chain is skipped, too";

    Play(1007); // over before the button comes
    Cutscenes().CutDownTimeLine();
    Seconds(0.5f);
    EXPECT_FALSE(UI::IsOpened(UI::UITimeLine)) << "a button that skips nothing";
}

// Else a second boss comes, whom nobody can hurt.
TEST_F(CutsceneTest, WhatAClipCallsRunsOnceWheneverTheSkipComes) {
    // Each pair names a cutscene and the callback that one of its clips calls while it is still
    // playing.
    for (auto [id, entry] : {std::pair(1001, 1000), {1013, 9000}, {1021, 8001}})
        for (bool afterTheClip : {true, false}) { // the second play knows nothing of the first
            SCOPED_TRACE(fmt::format("{}, after the clip: {}", id, afterTheClip));
            int called = 0;
            FollowWith(entry, called);
            Play(id);
            Seconds(0.4f);
            auto cutscene = Cutscenes().CurTimelineCtrl;
            // In the first round the skip waits until the clip has made its call, and must not
            // repeat it. In the second it comes at 0.4 s, and whatever the clip has not called by
            // then the skip must call itself.
            while (afterTheClip && !called && Cutscenes().CurTimelineCtrl) {
                if (cutscene->Director->IsPaused()) cutscene->ResumeTimeLine();
                Frame();
            }
            ASSERT_TRUE(Cutscenes().CurTimelineCtrl) << "nothing is left to skip";
            Skip();
            Seconds(0.3f);
            EXPECT_EQ(called, 1);
        }
}

// What follows puts him somewhere, and a hint may stop time right there.
TEST_F(CutsceneTest, WhoSkipsSeesTheHeroAtOnceInFramesOfAnyLength) {
    Hold hint{Holds::time};
    // The hero changes sides with each callback, between 3 and -3, so a camera left at the last
    // place is 6 units off and fails the check.
    float side = 3;
    for (auto& [id, entry] : Cutscenes().timeLineCallBackMap)
        entry = [&] {
            side = -side;
            hero->transform()->SetPosition(platform::Vector3(side, hero->transform()->position().y, 2));
            hero->ShowPlayer(false);
            // Stops time like a real hint. It is released after each cutscene, else the next one
            // could not move.
            hint.Take();
        };
    auto& view = *GameContext::cameraCtrl->MainVirtualCamera;
    for (float length : {1 / 30.0f, 0.25f})
        for (float seconds : {0.4f, 1.7f}) { // of the cutscene
            SCOPED_TRACE(fmt::format("after {} s in frames of {:.2f} s", seconds, length));
            for (int id : AllCutscenes) {
                Play(id);
                // Whole frames are played until the time is reached, so 0.4 s in frames of 0.25 s
                // takes two of them, 0.5 s in all.
                for (float time = 0; time < seconds; time += length) game->engine().Frame(length);
                Skip();
                for (int i = 0; i < 6; ++i) game->engine().Frame(length);
                auto seen = platform::CameraDriver::Main()->transform()->position();
                // The camera must stand at the hero plus its usual offset. One that is still on
                // its way from the cutscene would be farther off.
                EXPECT_LT(platform::Distance(seen, hero->transform()->position() + view.followOffset), 0.1f) << id;
                hint.Release();
            }
            Cutscenes().ClearTempTimeLine();
        }
}

// It shows his partner.
TEST_F(CutsceneTest, AHeroWhoStandsBesideTheSceneWaitsUntilItEndsOrIsSkipped) {
    constexpr int Partner = 1002;
    Cutscenes().AddTempTimeLineAsset(Partner);
    auto place = [&] { return hero->transform()->position(); };
    for (bool skips : {false, true}) {
        SCOPED_TRACE(skips);
        Cutscenes().PlayTimeLine(Partner, true, false);
        // The key goes down during the cutscene and stays down. The hero ignores it until the end,
        // then has to walk without a new press.
        Key(KeyD, true);
        auto before = place();
        Seconds(1);
        EXPECT_EQ(place(), before);
        if (skips) Skip();
        else EXPECT_TRUE(Ends());
        Seconds(0.3f);
        EXPECT_GT(place().x, before.x + 0.3f);
        // Released, so that the second round begins with a hero who stands still.
        Key(KeyD, false);
        Frame();
    }
}

TEST_F(CutsceneTest, OneThatPlaysWhileItsStageIsReplacedEndsWithIt) {
    Play(1005);
    Frame();
    // Takes the assets away from under the running cutscene, before its skip button was due.
    Cutscenes().ClearTempTimeLine();
    Seconds(0.5f);
    EXPECT_FALSE(Cutscenes().CurTimelineCtrl);
    // The button was still to come when the cutscene went, so its delayed opening has to be
    // dropped as well.
    EXPECT_FALSE(UI::IsOpened(UI::UITimeLine));
}

TEST_F(CutsceneTest, BombsFallAroundThoseWhoFlee) {
    Cutscenes().AddTempTimeLineAsset(1009);
    // What follows 1008 is called by hand, which leads on to 1009 without playing 1008 first.
    Cutscenes().timeLineCallBackMap.at(1008)();
    ASSERT_TRUE(FramesUntil(3, [&] { return Cutscenes().CurTimelineCtrl && Cutscenes().CurTimelineCtrl->Id == 1009; }));
    auto points = Cutscenes().CurTimelineCtrl->transform->Find("TimeLine/BombPoints")->Children();
    // Holds the numbers of the points that were hit, so several bombs at one point count once, and
    // more than two means three different places.
    std::set<size_t> struck;
    for (int i = 0; i < 90; ++i) {
        Frame();
        // Looked up in each frame, because the root may not exist before the first bomb. Then the
        // loop below has nothing to do.
        auto bombs = EffectManager::Instance().transform()->Find("EffectRoot_2002");
        for (size_t point = 0; bombs && point < points.size(); ++point)
            for (auto* bomb : bombs->Children())
                if (platform::Distance(bomb->position(), points[point]->position()) < 0.1f) struck.insert(point);
    }
    EXPECT_GT(struck.size(), 2u);
}

// The story stops the music before these.
TEST_F(CutsceneTest, NobodyWatchesInSilence) {
    constexpr float Piece = 0.25f, MostSilence = 1.5f; // seconds
    for (int id : {1003, 1005, 1006, 1011, 1012, 1013, 1015, 1016, 1017}) {
        SCOPED_TRACE(id);
        Cutscenes().timeLineCallBackMap.clear();
        // Music left from the round before would hide a silent cutscene.
        AudioManager::Instance().ResetAudioManager();
        auto wav = platform::paths::PersistentData() / fmt::format("{}.wav", id);
        ASSERT_TRUE(platform::audio::Record(wav));
        Play(id);
        float length = 0;
        for (; Cutscenes().CurTimelineCtrl && length < 13; length += 1 / 30.0f) Frame();
        platform::audio::Reset();
        float silence = 0, longest = 0;
        // Looks at whole quarters of a second and leaves out the rest at the end. Six quiet pieces
        // in a row make 1.5 s and are still allowed, a seventh is not. One loud piece sets the
        // count back to 0.
        for (float from = 0; from + Piece < length; from += Piece) {
            silence = platform::Strength(wav, from, from + Piece) > 10 ? 0 : silence + Piece;
            longest = std::max(longest, silence);
        }
        EXPECT_LE(longest, MostSilence);
    }
}

// ---- hints

struct GuideTest : CutsceneTest {
    // Runs after the constructor of the base, which has just turned the hints off.
    GuideTest() { GameContext::game->config.needGuide = true; }
    ~GuideTest() override { GameContext::game->config.needGuide = false; }

    GuideManager& Guide() { return GuideManager::Instance(); }
    // Finds a control by its path in the main panel. A button that a hint has lifted is no longer
    // there, so tests ask for it before they show the hint.
    platform::Ref<platform::Transform> Main(const char* path) { return UI::Get(UI::MAIN)->transform()->Find(path); }
    void ClickMask() {
        auto listener =
            Common::UiClickListener::Get(UI::Get(UI::UIGuide)->transform()->Find("GuideMask")->gameObject());
        // Calls the listener directly, so this does not test whether the mask lies under the
        // pointer.
        listener->onClick();
    }
    platform::Ref<platform::SceneObject> Thing() {
        auto thing = platform::SceneObject::Create("thing");
        thing->transform()->SetPosition(hero->transform()->position() + platform::Vector3(1, 0, 1));
        return thing;
    }
    void ExpectItEndsBy(int key, GuideStep step) { // the hint that was just shown
        // A hint takes no answer at first: 0.4 s is too soon and 0.6 s is enough.
        Seconds(0.6f);
        ASSERT_TRUE(Guide().CurGuide);
        // Press and release get a frame each, so that no key is still down when the next hint
        // comes.
        for (bool down : {true, false}) {
            Key(key, down);
            Frame();
        }
        EXPECT_TRUE(Guide().GetGuideStepState(step));
    }
};

TEST_F(GuideTest, AHintLiftsItsButtonAndEndsWithAClickOnItButNotAtOnce) {
    auto button = Main("SwitchBtn");
    auto parent = button->parent();
    // The hint moves the button into its own panel, so parent and place among the siblings are
    // noted here, to see that both come back.
    int index = button->SiblingIndex();
    Guide().ShowGuide(GuideStep::ChangeWeapon);
    EXPECT_EQ(button->parent(), UI::Get(UI::UIGuide)->transform());
    EXPECT_EQ(platform::time::Scale(), 0);
    // The scale of game time is 0 here, so the hint must measure its delay in real time.
    Seconds(0.4f);
    button->gameObject()->GetComponent<platform::Button>()->Click();
    ASSERT_TRUE(Guide().CurGuide) << "clicked away before anybody could read it";
    Seconds(0.2f);
    button->gameObject()->GetComponent<platform::Button>()->Click();
    EXPECT_FALSE(Guide().CurGuide);
    EXPECT_TRUE(Guide().GetGuideStepState(GuideStep::ChangeWeapon));
    EXPECT_EQ(button->parent(), parent);
    EXPECT_EQ(button->SiblingIndex(), index);
    EXPECT_EQ(platform::time::Scale(), 1);
}

TEST_F(GuideTest, AHintsWordsStayOnTheScreen) {
    for (auto step :
         {GuideStep::Shild, GuideStep::Skill, GuideStep::Attack, GuideStep::ChangeWeapon, GuideStep::OpenPackage}) {
        Guide().ShowGuide(step);
        auto overlay = UI::Get(UI::UIGuide)->transform();
        auto card = overlay->Find("TipAnim/TipBg/Card");
        auto half = overlay->rect()->size() * 0.5f;
        auto area = card->rect()->rect();
        // Both opposite corners go from the card's space through the world into that of the
        // overlay, where half its size is the limit on each side of the middle.
        for (auto corner : {platform::Vector2(area.x, area.y), {area.x + area.width, area.y + area.height}}) {
            auto place = overlay->InverseTransformPoint(card->TransformPoint({corner, 0}));
            EXPECT_LE(std::abs(place.x), half.x) << static_cast<int>(step);
            EXPECT_LE(std::abs(place.y), half.y) << static_cast<int>(step);
        }
        Seconds(0.6f);
        Guide().CurGuide->OverrideGuideAction();
        Seconds(0.1f);
    }
}

TEST_F(GuideTest, TheFingerStandsAtItsButtonAndNotAtANeighbour) {
    UI::Panel<UIMain>()->SetSwitchBtnState(true);
    const std::pair<GuideStep, const char*> Buttons[] = {{GuideStep::Skill, "SmartPanel/SkillBtn1"},
                                                         {GuideStep::Attack, "HandleSqure/FireButton"},
                                                         {GuideStep::ChangeWeapon, "SwitchBtn"},
                                                         {GuideStep::None, "SmartPanel/SkillBtn2"}};
    std::vector<platform::Vector2> places;
    // Measured before the first hint, while the buttons still stand in the main panel.
    for (auto& [step, path] : Buttons) places.push_back(platform::ui::MiddleOf(Main(path)).value());
    for (size_t i = 0; i < 3; ++i) {
        Guide().ShowGuide(Buttons[i].first);
        auto finger = platform::ui::MiddleOf(UI::Get(UI::UIGuide)->transform()->Find("TipAnim/TipAnim")).value();
        auto nearest = std::ranges::min_element(places, {}, [&](auto& place) { return glm::distance(place, finger); });
        EXPECT_EQ(nearest - places.begin(), i);
    }
}

TEST_F(GuideTest, TheFingerStaysAtItsTargetWhenTheWindowChangesItsShape) {
    // Each round ends at 1280 by 720, and the next one starts from there.
    const platform::Vector2 Shapes[] = {{1720, 720}, {960, 720}, {1280, 720}};
    auto reshape = [&](platform::Vector2 size) {
        platform::window::Open({.width = static_cast<int>(size.x), .height = static_cast<int>(size.y)});
        // The layout gets two frames to follow the new size.
        for (int i = 0; i < 2; ++i) Frame();
    };
    auto finger = [] { return UI::Get(UI::UIGuide)->transform()->Find("TipAnim/TipAnim")->position(); };
    for (auto [step, path] : {std::pair(GuideStep::Shild, "CharacterInfoBox/Shild"),
                              {GuideStep::Attack, "HandleSqure/FireButton"},
                              {GuideStep::OpenPackage, "PackBtn"}}) {
        auto button = Main(path);
        auto place = button->rect()->anchoredPosition;
        Guide().ShowGuide(step);
        // The way from button to finger is taken before the window changes and must stay the same
        // in each shape, wherever the button itself goes.
        auto way = finger() - button->position();
        for (auto& shape : Shapes) {
            reshape(shape);
            EXPECT_LT(platform::Distance(finger() - button->position(), way), 0.02f) << path << " " << shape.x;
        }
        Guide().Clear();
        // The button was carried along in the hint's panel through three shapes and still has to
        // return to its old anchored place.
        EXPECT_LT(glm::distance(button->rect()->anchoredPosition, place), 0.1f) << path;
    }

    auto thing = Thing();
    auto place = thing->transform()->position();
    Guide().ShowGuide(GuideStep::OpenCrate, thing);
    auto way = finger() - thing->transform()->position();
    for (auto& shape : Shapes) {
        reshape(shape);
        // The thing hangs in the panel now. Its point on the screen is compared with the one where
        // the camera would show its old place in the world.
        auto seen = platform::ui::LocalToScreen(thing->transform()->rect(), {}).value();
        auto stands = platform::Vector2(platform::Camera::Main()->WorldToScreen(place));
        EXPECT_LT(glm::distance(seen, stands), 1) << "it has left its place in the world";
        EXPECT_LT(platform::Distance(finger() - thing->transform()->position(), way), 0.02f) << shape.x;
    }
}

TEST_F(GuideTest, TheHandDragsThingsToWhereTheyBelong) {
    auto& pack = PackageMgr::Instance();
    auto pet = MakeItem(GameConst::GuidePetWeaponId);
    pack.AddPackageItem(pet);
    // The path below looks for the pet in the first cell, ItemGrid_0, so it must lie at index 0.
    ASSERT_EQ(pack.playerPackageItems[0], pet);
    for (auto [step, path] : {std::pair(GuideStep::EquipPet, "PackBg/EquipGroup/EquipGrid_1"),
                              {GuideStep::InlayPart1, "PackBg/ItemInfoBg/PartInfo/WeaponPartGrid"}}) {
        SCOPED_TRACE(path);
        auto panel = UI::Open(UI::UIPACK)->transform();
        auto middle = [](platform::Ref<platform::Transform> part) { return platform::ui::MiddleOf(part).value(); };
        Seconds(0.5f);
        auto cell = panel->Find("PackBg/ItemGroup/Viewport/Content/ItemGrid_0"), slot = panel->Find(path);
        ASSERT_TRUE(slot);
        Guide().ShowGuide(step);
        auto hand = UI::Get(UI::UIGuide)->transform()->Find("TipAnim/TipAnim");
        // The hand has to go as far as it is from cell to slot, wherever on the cell it starts.
        // With the cell at 100, the slot at 400 and the hand at 110, the goal is 410.
        auto goal = middle(hand) + middle(slot) - middle(cell);
        EXPECT_TRUE(FramesUntil(1.5f, [&] { return glm::distance(middle(hand), goal) < 1; }));
        UI::Close(UI::UIPACK);
        Frame();
        Guide().Clear();
    }
}

// Else the game stands still, with no button to go on.
TEST_F(GuideTest, HowToChangeWeaponsIsTaughtOnceThereAreTwo) {
    hero->WeaponCtrl->InitialWeapon({MakeItem(41071)});
    GuideToNewWeapon();
    EXPECT_FALSE(Guide().CurGuide);
    hero->WeaponCtrl->InitialWeapon({MakeItem(41071), MakeItem(42011, 0, 1)});
    GuideToNewWeapon();
    ASSERT_TRUE(Guide().CurGuide);
    EXPECT_TRUE(Guide().CurGuide->GuideStep == GuideStep::ChangeWeapon);
}

TEST_F(GuideTest, TheKeyOfAButtonFollowsTheHintAtIt) {
    UI::Panel<UIMain>()->SetSwitchBtnState(true);
    for (auto [step, key] : {std::pair(GuideStep::Skill, KeyE),
                             {GuideStep::Attack, KeySpace},
                             {GuideStep::ChangeWeapon, KeyQ},
                             {GuideStep::OpenPackage, KeyB}}) {
        SCOPED_TRACE(key);
        Guide().ShowGuide(step);
        ExpectItEndsBy(key, step);
    }
    // The last key was that of the pack. It has not just ended the hint but also done what the
    // button does.
    EXPECT_TRUE(UI::IsOpened(UI::UIPACK));
}

TEST_F(GuideTest, AHintWithoutAButtonSaysHowToGoOnAndEndsByTheKeysOfAttackConsentAndBack) {
    constexpr int KeyJ = 13, Return = 40, Escape = 41;
    auto line = [] { return UI::Get(UI::UIGuide)->transform()->Find("GoOn")->gameObject(); };
    // This hint has a button to press, so the line that tells how to go on stays hidden. The four
    // hints below have none.
    Guide().ShowGuide(GuideStep::OpenPackage);
    EXPECT_FALSE(line()->activeInHierarchy());
    ExpectItEndsBy(KeyB, GuideStep::OpenPackage);
    UI::Close(UI::UIPACK);
    for (auto [step, key] : {std::pair(GuideStep::Health, KeySpace),
                             {GuideStep::PickUpWeapon, KeyJ},
                             {GuideStep::OpenCrate, Return},
                             {GuideStep::PickUpHp, Escape}}) {
        SCOPED_TRACE(key);
        // The hint about health points at nothing in the world. Each of the others gets a new
        // thing to point at.
        Guide().ShowGuide(step, step == GuideStep::Health ? nullptr : Thing());
        EXPECT_TRUE(line()->activeInHierarchy());
        EXPECT_EQ(line()->GetComponent<platform::Text>()->text, "点击屏幕或按空格键继续");
        ExpectItEndsBy(key, step);
        Guide().Clear();
    }
    // Escape, pressed last, ended a hint and must not open a panel as well.
    EXPECT_FALSE(UI::IsOpened(UI::MainFunc)) << "one press, one answer";
}

// Time stops with the hint.
TEST_F(GuideTest, AHintInTheWorldComesWhenTheCameraIsThereInFramesOfAnyLength) {
    for (float length : {1 / 30.0f, 0.25f}) {
        SCOPED_TRACE(length);
        auto thing = Thing();
        // Far enough from the hero that the camera has a way to go before the hint may come.
        auto place = thing->transform()->position() + platform::Vector3(15, 0, 10);
        thing->transform()->SetPosition(place);
        GameContext::game->SetSublens(thing->transform(), [&] { Guide().ShowGuide(GuideStep::OpenCrate, thing); });
        for (int i = 0; i < 60 && !Guide().CurGuide; ++i) game->engine().Frame(length);
        ASSERT_TRUE(Guide().CurGuide);
        auto driver = platform::CameraDriver::Main();
        // From here on the camera cannot come nearer, so it has to be at its goal in the very
        // frame of the hint, after short frames and long ones alike.
        EXPECT_LT(platform::Distance(driver->transform()->position(), place + driver->Live()->followOffset), 0.01f);
        Seconds(0.6f);
        ClickMask();
        // Lets the view and the hero's control return before the next round.
        Seconds(1.2f);
    }
}

TEST_F(GuideTest, ThePackOpensByItsHintAndEndsTheNextOneWhenItIsClosed) {
    // The second hint is shown from the callback of the first, while the click that ended the
    // first is still being handled and also opens the pack.
    Guide().ShowGuide(GuideStep::OpenPackage, nullptr, [&] { Guide().ShowGuide(GuideStep::InlayPart1); });
    Seconds(0.6f);
    // The button is found in the hint's own panel, where it was lifted for the time being.
    UI::Get(UI::UIGuide)->transform()->Find("PackBtn")->gameObject()->GetComponent<platform::Button>()->Click();
    ASSERT_TRUE(UI::IsOpened(UI::UIPACK));
    ASSERT_TRUE(Guide().CurGuide);
    UI::Close(UI::UIPACK);
    Seconds(0.1f);
    // Nobody clicked the second hint. Closing the pack was enough to end it.
    EXPECT_FALSE(Guide().CurGuide);
    EXPECT_FALSE(UI::IsOpened(UI::UIPACK));
    EXPECT_TRUE(hero->EnableInput());
}

TEST_F(GuideTest, AThingComesToTheScreenAndGoesBackToItsPlace) {
    auto thing = Thing();
    auto place = thing->transform()->position();
    int called = 0;
    Guide().ShowGuide(GuideStep::OpenCrate, thing, [&] { ++called; });
    EXPECT_TRUE(thing->transform()->IsChildOf(UI::Get(UI::UIGuide)->transform()));
    Seconds(0.6f);
    ClickMask();
    // The thing had no parent before the hint, so it must not stay a child of the panel, which
    // would carry it along.
    EXPECT_EQ(thing->transform()->parent(), nullptr);
    EXPECT_LT(platform::Length(thing->transform()->position() - place), 0.001f);
    EXPECT_EQ(thing->layer(), 0);
    EXPECT_EQ(called, 1);
    Seconds(1.2f);
    EXPECT_TRUE(hero->EnableInput());
}

// Whatever comes in the way of a hint: the hero is free afterwards, and all controls are where they were.
TEST_F(GuideTest, NobodyIsHeldByAHintThatCannotBeSeen) {
    auto taken = Thing();
    taken->Destroy();
    Guide().ShowGuide(GuideStep::PickUpHp, taken);
    EXPECT_FALSE(Guide().CurGuide);
    // A hint whose target is already destroyed does not begin, and its step does not count as
    // done.
    EXPECT_FALSE(Guide().GetGuideStepState(GuideStep::PickUpHp));

    auto thing = Thing();
    int freed = 0;
    Guide().ShowGuide(GuideStep::PickPet, thing, [&] { ++freed; });
    auto pack = Main("PackBtn");
    auto parent = pack->parent();
    Guide().ShowGuide(GuideStep::OpenPackage); // before anybody clicked the first
    // A new hint ends the one before it properly: its callback runs once, and its thing goes back
    // into the world.
    EXPECT_EQ(freed, 1);
    EXPECT_EQ(thing->transform()->parent(), nullptr);

    UI::Close(UI::UIGuide); // as when all panels are hidden
    // The hint notices in the next frame that its panel is gone, then lets time run and returns
    // the button.
    Frame();
    EXPECT_FALSE(Guide().CurGuide);
    EXPECT_EQ(platform::time::Scale(), 1);
    EXPECT_EQ(pack->parent(), parent);

    Guide().ShowGuide(GuideStep::ChangeWeapon);
    // Belongs to an earlier hint, not to the current one. Its loss must not keep Clear from
    // tidying up.
    thing->Destroy();
    Guide().Clear();
    EXPECT_EQ(platform::time::Scale(), 1);
    // Can be found by its path again, which shows that it has left the hint's panel.
    EXPECT_TRUE(Main("SwitchBtn"));
}

// ---- stages

TEST_F(GuideTest, EveryStageHasWhatItsScriptAsksFor) {
    // The parts are looked up by path in the prefab, so renaming one of them there does not fail
    // before the stage is loaded.
    struct Needs {
        int scene;
        std::vector<const char*> parts;
    };
    const Needs Stages[] = {
        {1,
         {"AirWallRoot/Group_1", "AirWallRoot/Group_2", "AirWallRoot/Group_3", "EnemyTriggerRoot/1",
          "EnemyTriggerRoot/2", "EnemyTriggerRoot/3", "EnemyGroupRoot/EnemyGroup_1"}},
        {2,
         {"AirWallRoot/Group_2", "EnemyTriggerRoot/1", "EnemyTriggerRoot/2", "EnemyGroupRoot/EnemyGroup_1",
          "EnemyGroupRoot/EnemyGroup_2", "CopyPoints/CopyPoint_1/CopyPoint", "CopyPoints/CopyPoint_1/RoomCheckCube"}},
        {3, {"AirWallRoot/Group_1", "EnemyTriggerRoot/1", "EnemyTriggerRoot/2", "EnemyGroupRoot/EnemyGroup_1", "Door"}},
        {4,
         {"AirWallRoot/Group_1", "AirWallRoot/Group_2", "EnemyTriggerRoot/1", "EnemyTriggerRoot/2",
          "EnemyTriggerRoot/3", "EnemyGroupRoot/EnemyGroup_1"}},
        {5, {"Crate/GuidePoint", "OpenWorld/FollowPoint"}},
    };
    for (auto& [scene, parts] : Stages) {
        SCOPED_TRACE(scene);
        auto path = fmt::format("Prefabs/scenes/StartScene_{}.prefab", scene);
        auto object = ResourceManager::Instance().Instantiate(path);
        ASSERT_TRUE(object);
        for (auto* part : parts) EXPECT_TRUE(object->transform()->Find(part)) << part;
        // Not each stage has triggers, so their absence here is no failure. Those that are needed
        // stand in the list above.
        if (auto triggers = object->transform()->Find("EnemyTriggerRoot"))
            for (int i = 0; i < triggers->ChildCount(); ++i) {
                // Names follow the order of the children and count from 1, so child 0 is called 1.
                // All of them start switched off.
                EXPECT_EQ(triggers->GetChild(i)->gameObject()->name(), std::to_string(i + 1));
                EXPECT_FALSE(triggers->GetChild(i)->gameObject()->activeSelf());
            }
        object->Destroy();
    }
}

// The step that was done decides the stage to go on with: none gives the first, and the way back
// to the hall gives the fifth.
TEST_F(GuideTest, StagesFollowWhatIsDone) {
    EXPECT_EQ(GuideManager::StageAfter(GuideStep::None), 1);
    EXPECT_EQ(GuideManager::StageAfter(GuideStep::InlayPart1), 2);
    EXPECT_EQ(GuideManager::StageAfter(GuideStep::OutSpace), 4);
    EXPECT_EQ(GuideManager::StageAfter(GuideStep::BackToHall), 5);
}

} // namespace
} // namespace Tessar
