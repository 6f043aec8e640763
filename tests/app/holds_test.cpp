#include "app/holds.h"

#include "app/transition_helper.h"
#include "enemies/bosses/boss_common.h"
#include "enemies/tank_war/entrace_tank.h"
#include "guide/guide_manager.h"
#include "platform/ui/backdrop.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/panels.h"
#include "ui/ui.h"
#include "ui/ui_dialog.h"

namespace Tessar {
namespace {

using platform::time::Scale;
using Kind = platform::window::Event::Kind;

struct HoldsTest : InTheHall {
    HoldsTest() { GameContext::game->config.needGuide = true; }
    void Post(Kind kind) {
        platform::window::Post({.kind = kind});
        Frame();
    }
};

// Whoever plays can't see who attacks him.
TEST_F(HoldsTest, WhateverCoversThePlaceStopsTheFight) {
    for (std::string name : AllPanels) {
        SCOPED_TRACE(name);
        auto panel = UI::Open(name);
        ASSERT_TRUE(panel);
        bool covers = panel->GetComponentInChildren<platform::Backdrop>() && name != UI::NetWaiting;
        EXPECT_EQ(Scale(), covers ? 0 : 1);
        UI::Close(name);
        EXPECT_EQ(Scale(), 1);
    }
}

TEST_F(HoldsTest, TimeWaitsForTheLastWhoHoldsIt) {
    UI::Open(UI::MainFunc);
    GuideManager::Instance().ShowGuide(GuideStep::Health);
    GuideManager::Instance().ExitGuide();
    EXPECT_EQ(Scale(), 0) << "the menu is still open";
    UI::Close(UI::MainFunc);
    EXPECT_EQ(Scale(), 1);

    auto tank = platform::SceneObject::Create("tank")->AddComponent<TankWar::EntraceTank>();
    tank->HandleAction();
    EXPECT_EQ(Scale(), 0);
    UIDialog::Show("背包已满"); // takes the question's place
    UI::Panel<UIDialog>()->OnOK();
    EXPECT_EQ(Scale(), 1);
}

TEST_F(HoldsTest, AHintGoesWithItsSceneAndAPauseStaysInTheBackground) {
    GuideManager::Instance().ShowGuide(GuideStep::Health);
    GameContext::game->config.needGuide = false;
    Post(Kind::FocusLost);
    EXPECT_EQ(Scale(), 0);
    TransitionHelper::ToHall();
    LoadInto("home");
    Seconds(1);
    EXPECT_EQ(Scale(), 0);
    Post(Kind::FocusGained);
    EXPECT_EQ(Scale(), 1);
    EXPECT_TRUE(StandsFreeIn(SceneType::Hall));
}

TEST_F(HoldsTest, NoArrivalFreesWhoWaitsForABoss) {
    bool fights = false;
    Boss_Common::Announce(nullptr, [&] { fights = true; });
    hero->ShowPlayer(true);
    Seconds(1);
    EXPECT_FALSE(hero->EnableInput());
    EXPECT_TRUE(FramesUntil(3, [&] { return fights; }));
    EXPECT_TRUE(hero->EnableInput());

    hero->HidePlayer(false);
    hero->SetEnableInput(true);
    EXPECT_FALSE(hero->EnableInput()) << "nobody sees him";
}

// The hall's controls would lie over what the player has to answer first.
TEST_F(HoldsTest, NewsOfTheWayAreAnsweredAndPagesOfThePlaceBeforeAreGone) {
    GameContext::game->config.needGuide = false;
    UI::Open(UI::UIPACK);
    UIDialog::Show("背包已满，请在邮件中查收!");
    TransitionHelper::ToHall();
    LoadInto("home");
    Seconds(1);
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
    hero->HidePlayer(false);
    GameContext::game->ResSetSublens();
    hero->HidePlayer(false);
    hero->ShowPlayer(false);
    EXPECT_FALSE(hero->EnableInput());
    Seconds(1.2f);
    EXPECT_TRUE(hero->EnableInput());
}

TEST_F(HoldsTest, AHeldShotGoesOnAfterAHint) {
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
    EXPECT_TRUE(Is(PlayerState::CommandAttack));

    GuideManager::Instance().ShowGuide(GuideStep::ChangeWeapon); // he listens meanwhile
    Seconds(0.2f);
    GuideManager::Instance().ExitGuide();
    Seconds(0.1f);
    EXPECT_TRUE(Is(PlayerState::CommandAttack));

    hint();
    Key(KeySpace, false);
    Frame();
    GuideManager::Instance().ExitGuide();
    Seconds(0.1f);
    EXPECT_FALSE(Is(PlayerState::CommandAttack));
}

} // namespace
} // namespace Tessar
