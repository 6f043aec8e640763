/*
 * Checks that game time, read through Scale(), and the hero's controls stay stopped while somebody
 * holds them and come back when the last holder lets go. Holds are taken directly through Hold
 * objects and indirectly through panels, guides, dialogs, boss announcements, scene changes and
 * lost window focus. The effect is read from Scale(), from the hero's state and from whether a key
 * moves him. Each test steps the game itself with Frame() or Seconds(), so input and releases are
 * checked after the frames that follow them.
 */
#include "app/holds.h"

#include "app/transition_helper.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/tank_war/entrace_tank.h"
#include "guide/guide_manager.h"
#include "platform/ui/backdrop.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/item.h"
#include "tests/support/panels.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"
#include "ui/ui_main.h"

namespace Tessar {
namespace {

using platform::time::Scale;
using Kind = platform::window::Event::Kind;

struct HoldsTest : InTheHall {
    // Guides are wanted by default here. The tests that travel to the hall switch this off before
    // they leave.
    HoldsTest() { GameContext::game->config.needGuide = true; }
    void Post(Kind kind) {
        platform::window::Post({.kind = kind});
        // One frame passes after the event, so a caller can check its effect right away.
        Frame();
    }
    void Tap(int key) {
        for (bool down : {true, false}) {
            // Press and release take 0.2 s each, so one tap costs 0.4 s of play.
            Key(key, down);
            Seconds(0.2f);
        }
    }
    // Presses D once and compares x before and after. The answer costs 0.4 s and really moves him,
    // so the order of calls to it matters.
    bool Walks() { // when the player wants it
        float from = hero->transform()->position().x;
        Tap(KeyD);
        return std::abs(hero->transform()->position().x - from) > 0.1f;
    }
};

// Whoever plays can't see who attacks him.
TEST_F(HoldsTest, WhateverCoversThePlaceStopsTheFight) {
    for (std::string name : AllPanels) {
        SCOPED_TRACE(name);
        auto panel = UI::Open(name);
        ASSERT_TRUE(panel);
        // A panel with a backdrop is expected to stop time. NetWaiting is the exception and must
        // leave it running whatever it is built of.
        bool covers = panel->GetComponentInChildren<platform::Backdrop>() && name != UI::NetWaiting;
        EXPECT_EQ(Scale(), covers ? 0 : 1);
        UI::Close(name);
        // Time has to run again before the next panel opens, or a hold left behind would spoil the
        // following round.
        EXPECT_EQ(Scale(), 1);
    }
}

TEST_F(HoldsTest, TimeWaitsForTheLastWhoHoldsIt) {
    UI::Open(UI::MainFunc);
    GuideManager::Instance().ShowGuide(GuideStep::Health);
    GuideManager::Instance().ExitGuide();
    // Menu and guide both held the time. Leaving the guide gives back only its own share.
    EXPECT_EQ(Scale(), 0) << "the menu is still open";
    UI::Close(UI::MainFunc);
    EXPECT_EQ(Scale(), 1);

    auto tank = platform::SceneObject::Create("tank")->AddComponent<TankWar::EntraceTank>();
    tank->HandleAction();
    EXPECT_EQ(Scale(), 0);
    UIDialog::Show("背包已满"); // takes the question's place
    // The OK answers the dialog, not the question that the tank asked. Time runs again only if the
    // replaced question gave up its hold as well.
    UI::Panel<UIDialog>()->OnOK();
    EXPECT_EQ(Scale(), 1);
}

// Such as a hint of the place before, while a menu is open here.
TEST_F(HoldsTest, WhatWasEndedForAllFreesNothingWhenItLetsGo) {
    // In the late round the old hold is released once, after the new one was taken. In the other
    // round it is released before and then a second time. Neither may free what the new hold has
    // stopped.
    for (bool late : {true, false}) {
        SCOPED_TRACE(late);
        Hold before{Holds::time}, now{Holds::time};
        before.Take();
        Holds::time.EndAll();
        EXPECT_EQ(Scale(), 1);
        if (!late) before.Release();
        // Taken after EndAll, so this hold counts although the earlier ones were ended.
        now.Take();
        EXPECT_EQ(Scale(), 0);
        before.Release();
        EXPECT_EQ(Scale(), 0);
        now.Release();
        EXPECT_EQ(Scale(), 1);
    }
}

// By a boss's entrance, a shot of the camera, a lift, a door. The keys are all pressed, also one since before.
TEST_F(HoldsTest, WhoIsHeldStandsStillWhateverThePlayerTries) {
    hero->WeaponCtrl->InitialWeapon({MakeItem(41071), MakeItem(42011, 0, 1)});
    auto main = UI::Panel<UIMain>();
    Hold hold{Holds::controls};
    // D goes down before the hold and stays down to the end. That shows that a key already pressed
    // is ignored too, and that it works again without a new press.
    Key(KeyD, true);
    Seconds(0.3f);
    hold.Take();
    Frame();
    auto place = hero->transform()->position();
    int used = 0;
    for (int key : {KeyE, KeyQ, KeySpace, KeySpace}) {
        Key(key, true);
        for (int frame = 0; frame < 6; ++frame) {
            Frame();
            EXPECT_TRUE(Is(PlayerState::IDLE)) << key;
        }
        Key(key, false);
        main->SetHandleAction(HandleType::WeaponRack, [&] { ++used; }); // for the last one
    }
    // Calls the action without any key, so the hold has to be respected here as well and not just
    // where keys are read.
    main->DoHandleAction(); // a finger
    main->GoHome();
    Seconds(0.3f);
    EXPECT_EQ(used, 0);
    // Compared exactly: not even a small slide is allowed during the hold.
    EXPECT_EQ(hero->transform()->position(), place);
    EXPECT_EQ(hero->GetAniFloat("Speed"), 0) << "he runs on the spot";

    hold.Release();
    Seconds(0.2f);
    EXPECT_GT(hero->transform()->position().x, place.x + 0.1f) << "the key is still down";
    // The same tap that did nothing under the hold now runs the rack action exactly once.
    Tap(KeySpace);
    EXPECT_EQ(used, 1);
}

TEST_F(HoldsTest, AHintGoesWithItsSceneAndAPauseStaysInTheBackground) {
    GuideManager::Instance().ShowGuide(GuideStep::Health);
    GameContext::game->config.needGuide = false;
    // Now the hint and the lost focus both hold the time.
    Post(Kind::FocusLost);
    EXPECT_EQ(Scale(), 0);
    TransitionHelper::ToHall();
    LoadInto("home");
    Seconds(1);
    // The scene change took the hint away, but the window is still in the background. That
    // FocusGained alone brings the time back shows that nothing of the hint is left.
    EXPECT_EQ(Scale(), 0);
    Post(Kind::FocusGained);
    EXPECT_EQ(Scale(), 1);
    EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
}

TEST_F(HoldsTest, NoArrivalFreesWhoWaitsForABoss) {
    bool fights = false;
    Boss_Common::Announce(nullptr, [&] { fights = true; });
    // Showing the hero, as an arrival does, must not give him his controls while the announcement
    // still runs.
    hero->ShowPlayer(true);
    Seconds(1);
    EXPECT_FALSE(Walks());
    EXPECT_TRUE(FramesUntil(3, [&] { return fights; }));
    EXPECT_TRUE(Walks());

    hero->HidePlayer(false);
    // Enabling input doesn't outweigh being hidden: he stays put until he is shown.
    hero->SetEnableInput(true);
    EXPECT_FALSE(Walks()) << "nobody sees him";
}

// The hall's controls would lie over what the player has to answer first.
TEST_F(HoldsTest, NewsOfTheWayAreAnsweredAndPagesOfThePlaceBeforeAreGone) {
    GameContext::game->config.needGuide = false;
    UI::Open(UI::UIPACK);
    UIDialog::Show("背包已满，请在邮件中查收!");
    TransitionHelper::ToHall();
    LoadInto("home");
    Seconds(1);
    // The page is closed by the journey, while the dialog outlives it and keeps the time stopped
    // until it is answered.
    EXPECT_FALSE(UI::IsOpened(UI::UIPACK));
    EXPECT_EQ(Scale(), 0);
    Key(40, true); // Enter
    Frame();
    Frame();
    EXPECT_FALSE(UI::IsOpened(UI::Dialog));
    EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
}

// Something else is shown, and the hero vanishes and comes back meanwhile.
TEST_F(HoldsTest, AShotGivesTheHeroBack) {
    GameContext::game->SetSublens(hero->transform(), nullptr);
    // He is hidden twice in this sequence and shown once. The one ShowPlayer must be enough, so
    // hiding may not be counted up.
    hero->HidePlayer(false);
    GameContext::game->ResSetSublens();
    hero->HidePlayer(false);
    hero->ShowPlayer(false);
    EXPECT_FALSE(Walks());
    // His controls return a little after he is shown, not in the same moment.
    Seconds(0.8f);
    EXPECT_TRUE(Walks());
}

TEST_F(HoldsTest, AHeldShotGoesOnAfterAHint) {
    // Leaves the guide open on purpose: the caller decides what happens to the key before
    // ExitGuide.
    auto hint = [&] {
        GuideManager::Instance().ShowGuide(GuideStep::Health);
        Seconds(0.2f);
        EXPECT_FALSE(Is(PlayerState::CommandAttack));
    };
    Key(KeySpace, true);
    Seconds(0.2f);
    ASSERT_TRUE(Is(PlayerState::CommandAttack));
    hint();
    GuideManager::Instance().ExitGuide();
    Seconds(0.1f);
    // Space was down all the time, so the shooting goes on without a new press.
    EXPECT_TRUE(Is(PlayerState::CommandAttack));

    GuideManager::Instance().ShowGuide(GuideStep::ChangeWeapon); // he listens meanwhile
    Seconds(0.2f);
    GuideManager::Instance().ExitGuide();
    Seconds(0.1f);
    EXPECT_TRUE(Is(PlayerState::CommandAttack));

    hint();
    // Let go while the guide is open. The release has to be noticed under the hold, or he would
    // shoot on by himself afterwards.
    Key(KeySpace, false);
    Frame();
    GuideManager::Instance().ExitGuide();
    Seconds(0.1f);
    EXPECT_FALSE(Is(PlayerState::CommandAttack));
}

TEST_F(HoldsTest, AKeyPressedDuringTheWarningOfABossFiresIfItIsStillDown) {
    for (bool keptDown : {false, true}) {
        SCOPED_TRACE(keptDown);
        bool fights = false;
        Boss_Common::Announce(nullptr, [&] { fights = true; });
        Seconds(1);
        // Pressed about one second into the warning. A second later he still must not shoot.
        Key(KeySpace, true);
        Seconds(1);
        EXPECT_FALSE(Is(PlayerState::CommandAttack));
        if (!keptDown) Key(KeySpace, false);
        ASSERT_TRUE(FramesUntil(2, [&] { return fights; }));
        // FramesUntil tells whether he shot within 0.2 s, so the result has to equal keptDown in
        // both rounds.
        EXPECT_EQ(FramesUntil(0.2f, [&] { return Is(PlayerState::CommandAttack); }), keptDown);
    }
    // The last round ends with the key still down.
    Key(KeySpace, false);
    Seconds(0.2f);
    EXPECT_FALSE(Is(PlayerState::CommandAttack));
}

} // namespace
} // namespace Tessar
