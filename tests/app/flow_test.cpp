// The ways between the scenes, in whole games from their start to their quit.

#include <gmock/gmock.h>

#include "app/game.h"
#include "app/game_context.h"
#include "app/run.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "combat/damage.h"
#include "combat/property.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/boss_scene.h"
#include "hall/hall.h"
#include "hall/select_player_model.h"
#include "net/server_time.h"
#include "platform/core/time.h"
#include "platform/render/camera.h"
#include "platform/scene/scene.h"
#include "platform/window/window.h"
#include "tests/support/log_capture.h"
#include "tests/support/stored_data.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"
#include "units/player.h"

namespace Tessar {
namespace {

struct FlowTest : testing::Test {
    static constexpr int64_t Now = 1'600'000'000'000;

    FlowTest() { platform::time::HoldRealTime(Now); }
    ~FlowTest() {
        run.reset();
        for (auto& error : log.errors) ADD_FAILURE() << error;
    }

    void Play(float seconds) {
        constexpr float Frame = 0.033f;
        for (float played = 0; played < seconds; played += Frame) run->engine().Frame(Frame);
    }
    // Through the loading scene into that one; then a moment more, as the mask opens.
    void PlayUntil(const std::string& scene, float more = 2) {
        for (auto& next : {std::string("loading"), scene}) {
            for (int frames = 0; frames < 600 && platform::scenes::Current().name() != next; ++frames) Play(0.033f);
            ASSERT_EQ(platform::scenes::Current().name(), next);
        }
        Play(more);
    }
    static bool IsSeen(const char* path) { return static_cast<bool>(platform::scenes::FindActive(path)); }

    StoredData stored;
    LogCapture log;
    std::optional<GameRun> run{std::in_place};
};

TEST_F(FlowTest, FromTheStartToTheHallElsewhereAndBackThenNothingIsLeft) {
    PlayUntil("home");
    auto hero = GameContext::hero;
    ASSERT_TRUE(hero);
    Play(3);
    EXPECT_TRUE(hero->UnitModel->activeSelf());
    EXPECT_TRUE(hero->EnableInput());
    EXPECT_EQ(GameContext::curScene, SceneType::Hall);
    EXPECT_TRUE(SceneMain::Instance().Hall);

    TransitionHelper::ToBossScene(7301);
    EXPECT_FALSE(hero->UnitModel->activeSelf());
    PlayUntil("BOSS_Scenes_1");
    EXPECT_EQ(GameContext::hero, hero) << "he comes along";
    EXPECT_EQ(GameContext::curScene, SceneType::Boss);
    EXPECT_FALSE(SceneMain::Instance().Hall);
    EXPECT_EQ(SceneMain::Instance().BossScene->BossId, 7301);
    EXPECT_TRUE(hero->UnitModel->activeSelf());

    hero->CostHealth(1);
    hero->CostEnergy(50);
    TransitionHelper::ToHall();
    PlayUntil("home");
    EXPECT_EQ(hero->propertyMgr->UnitProperty.hp, hero->HpMax()) << "at home he recovers";
    EXPECT_EQ(hero->propertyMgr->UnitProperty.ep, hero->EpMax());
    EXPECT_FALSE(SceneMain::Instance().BossScene);
    EXPECT_EQ(hero->transform()->position().z, SceneMain::Instance().Hall->BirthPosition.z);

    ServerTime::SetLoginServerTime(1'600'000'000'000);
    run.reset();
    EXPECT_FALSE(ServerTime::Exist());
    EXPECT_FALSE(hero);
    EXPECT_FALSE(GameContext::game);
    EXPECT_FALSE(GameContext::NetClient);
    run.emplace();
    PlayUntil("home");
}

TEST_F(FlowTest, WhoTookAnotherCharacterFindsHisOldOneInTheHallAgain) {
    PlayUntil("home", 8);
    auto& current = GameContext::game->config.curPlayerIndex;
    auto take = [&](int character) {
        for (auto& stand : SceneMain::Instance().Hall->gameObject()->GetComponentsInChildren<SpacePlayerModel>(false))
            if (stand->playerIndex == character) return stand->SelectPerson();
        ADD_FAILURE() << "nobody offers character " << character;
    };
    take(2);
    EXPECT_EQ(current, 2);
    TransitionHelper::ToHall();
    PlayUntil("home", 8);
    take(1);
    EXPECT_EQ(current, 1);
    take(2);
    EXPECT_EQ(current, 2);
}

TEST_F(FlowTest, EachBossHasItsArena) {
    PlayUntil("home");
    for (auto& [boss, scene] :
         {std::pair(7311, "BOSS_Scenes_2"), {7271, "BOSS_Scenes_4"}, {7001, "Enemy_Test_Scenes"}}) {
        TransitionHelper::ToBossScene(boss);
        PlayUntil(scene);
        auto way = GameContext::hero->transform()->position() - SceneMain::Instance().BossScene->BirthPosition;
        EXPECT_LT(platform::Length(way), 5) << "in one of them he walks in by himself";
    }
}

TEST_F(FlowTest, TheDrillBringsTheHeroIntoTheHall) {
    PlayUntil("home");
    EXPECT_FALSE(UI::IsOpened(UI::UIMASK));
    EXPECT_FALSE(GameContext::hero->UnitModel->activeSelf());
    Play(2);
    EXPECT_TRUE(GameContext::hero->UnitModel->activeSelf());
    EXPECT_TRUE(GameContext::hero->EnableInput());
}

TEST_F(FlowTest, TheWayHomeByDrillYieldsToAnotherOne) {
    PlayUntil("home");
    Play(5);
    TransitionHelper::ToHallByDrill();
    Play(3);
    TransitionHelper::ToBossTrain();
    PlayUntil("BossPlay");
    Play(3);
    EXPECT_EQ(platform::scenes::Current().name(), "BossPlay");

    TransitionHelper::ToHallByDrill();
    PlayUntil("home");
}

TEST_F(FlowTest, AnInterruptedDrillLeavesTheControlsFree) {
    PlayUntil("home");
    Play(5);
    TransitionHelper::ToHallByDrill();
    Play(1);
    auto mask = UI::Get(UI::MAIN)->transform()->FindDeep("TouchMask");
    ASSERT_TRUE(mask->gameObject()->activeSelf());
    TransitionHelper::ToBossScene(7301);
    PlayUntil("BOSS_Scenes_1");
    EXPECT_FALSE(mask->gameObject()->activeSelf());
}

// Rewards and cutscenes show something else for a while, and cover the screen for it.
TEST_F(FlowTest, ShotsEndWithTheirSceneAndAnArrivalOutlivesAnotherMask) {
    PlayUntil("home");
    Play(5);
    auto hero = GameContext::hero;
    auto somewhere = hero->transform();
    int shown = 0;
    GameContext::game->SetSublens({somewhere, somewhere, somewhere});
    GameContext::game->SetSublens(somewhere, [&] { ++shown; });
    Play(0.5f);
    TransitionHelper::ToBossScene(7301);
    PlayUntil("BOSS_Scenes_1", 0.1f);
    UI::OpenMask([&] { shown += 10; });
    Play(4);
    EXPECT_EQ(shown, 10);
    EXPECT_TRUE(hero->UnitModel->activeInHierarchy());
    EXPECT_TRUE(hero->EnableInput());
    EXPECT_FALSE(UI::IsOpened(UI::UIMASK));
}

TEST_F(FlowTest, UnitsFindTheirWayAgainAfterTheTankBattle) {
    PlayUntil("home");
    TransitionHelper::ToTankWar(1001);
    PlayUntil("tankWar");
    EXPECT_FALSE(GameContext::NavPlane->activeSelf());
    TransitionHelper::ToHall();
    EXPECT_TRUE(GameContext::NavPlane->activeSelf());
}

// The hero is switched off while the city is built. Whatever covers the screen meanwhile, he is there afterwards.
TEST_F(FlowTest, TheHeroAppearsInTheCityWhenTheMaskHasOpened) {
    PlayUntil("home");
    Play(5);
    TransitionHelper::ToNewCity(1);
    while (platform::scenes::Current().name() != "loading") Play(0.033f);
    UI::Open(UI::UIMASK);
    PlayUntil("game");
    EXPECT_EQ(GameContext::curScene, SceneType::City);
    EXPECT_TRUE(GameContext::hero->gameObject()->activeSelf());
    EXPECT_TRUE(GameContext::hero->UnitModel->activeSelf());
    EXPECT_FALSE(UI::IsOpened(UI::UIMASK));
}

// In the loading screen he neither listens nor is seen, and he arrives sound.
TEST_F(FlowTest, WhateverTheHeroDoesEndsWithTheScene) {
    PlayUntil("home");
    Play(5);
    auto hero = GameContext::hero;
    auto board = [&] {
        auto& vehicles = Carrier::CarrierCtrl::Instance();
        vehicles.CreateEmptyCarrier(1001, hero->transform()->position(), {});
        Play(0.1f);
        UI::Panel<UIMain>()->DoHandleAction();
    };
    auto fall = [&] {
        Battle::Damage damage;
        hero->propertyMgr->UnitProperty.es = 0;
        hero->TakeDamage(damage.AddOne(1000, Battle::DamageAttr::None));
    };
    struct {
        const char* name;
        std::function<void()> act;
        float seconds; // that he has been at it
    } cases[] = {
        {"driving", [] { Carrier::CarrierCtrl::Instance().EquipCarrier(1001, -1); }, 1},
        {"boarding", board, 0},
        {"appearing", [&] { hero->ShowPlayer(true); }, 0},
        {"coming by drill", [&] { hero->CityBornPlayer(); }, 2.3f},
        {"hurt to death", fall, 0},
        {"dying", fall, 1},
        {"dead", fall, 4},
        {"leaving already", [] { TransitionHelper::ToBossScene(7311); }, 0.9f},
        {"hidden by the mask of an arena", [&] { TransitionHelper::ToBossScene(7311), PlayUntil("BOSS_Scenes_2", 0); },
         0.1f},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.act();
        Play(c.seconds);
        TransitionHelper::ToBossScene(7301);
        while (platform::scenes::Current().name() != "BOSS_Scenes_1") {
            Play(0.033f);
            if (platform::scenes::Current().name() != "loading") continue;
            ASSERT_FALSE(hero->EnableInput());
            ASSERT_FALSE(hero->UnitModel->activeInHierarchy());
        }
        Play(5); // until the boss has been announced
        EXPECT_TRUE(hero->EnableInput());
        EXPECT_TRUE(hero->UnitModel->activeInHierarchy());
        EXPECT_TRUE(hero->IsAlive());
        EXPECT_FALSE(UI::IsOpened(UI::RELIVE));
        EXPECT_EQ(platform::time::Scale(), 1);
    }
}

// ---- in the hall

TEST_F(FlowTest, TheHallOffersWhatCanBeDoneWhereTheHeroStands) {
    PlayUntil("home");
    Play(5);
    auto main = UI::Panel<UIMain>();
    auto hero = GameContext::hero;
    auto standAt = [&](const char* path) {
        hero->transform()->SetPosition(platform::scenes::FindActive(path)->transform()->position());
        Play(0.3f);
    };
    EXPECT_FALSE(main->HaveHandleAction());
    standAt("home/CurrentCity");
    ASSERT_TRUE(main->HaveHandleAction());
    platform::scenes::FindActive("home/NewCity")->SetActive(false);
    EXPECT_TRUE(main->HaveHandleAction()) << "another way into a city has gone, not this one";
    main->DoHandleAction(); // there is no city yet
    EXPECT_TRUE(UI::IsOpened(UI::Dialog));
    EXPECT_EQ(GameContext::curScene, SceneType::Hall);

    standAt("home/Stand");
    main->DoHandleAction();
    EXPECT_EQ(GameContext::game->config.curPlayerIndex, 2);
    EXPECT_FALSE(IsSeen("home/Stand"));
    EXPECT_TRUE(IsSeen("home/Char_01")) << "the one before waits where the hero was";
    hero->transform()->SetPosition({0, 0, -2});
    Play(0.3f);
    EXPECT_FALSE(main->HaveHandleAction());
}

TEST_F(FlowTest, WhatTheHallOffersStaysThere) {
    for (auto* place : {"home/Stand", "home/BossTraining"}) {
        PlayUntil("home");
        Play(5);
        auto main = UI::Panel<UIMain>();
        GameContext::hero->transform()->SetPosition(platform::scenes::FindActive(place)->transform()->position());
        Play(0.3f);
        EXPECT_TRUE(main->HaveHandleAction()) << place;
        TransitionHelper::ToBossScene(7301);
        PlayUntil("BOSS_Scenes_1");
        EXPECT_FALSE(UI::Panel<UIMain>()->HaveHandleAction()) << place;
        TransitionHelper::ToHall();
    }
}

// ---- the world globe

TEST_F(FlowTest, TheGlobeShowsTheCitiesThatThePlayerHasReached) {
    PlayUntil("home");
    auto visit = [&](int reached, int highestTapped) {
        GameContext::worldDifficulty = reached;
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::MAXDIFFCULT, highestTapped);
        TransitionHelper::ToEarth();
        EXPECT_FALSE(GameContext::game->SceneLoadedAction);
        PlayUntil("earth");
    };
    visit(0, 0);
    EXPECT_TRUE(IsSeen("Globe/City1"));
    EXPECT_FALSE(IsSeen("Globe/City2"));

    visit(1, 2);
    EXPECT_TRUE(IsSeen("Globe/City2") && IsSeen("Globe/Path2_1")) << "known already";
    EXPECT_FALSE(IsSeen("Globe/City3") || IsSeen("Globe/Path3_1"));

    visit(1, 1);
    EXPECT_TRUE(IsSeen("Globe/City2")) << "its way has been shown, dot by dot";
    auto scale = platform::scenes::FindActive("Globe/City2")->transform()->localScale().x;
    EXPECT_NEAR(scale, 0.5f, 0.001f);
}

TEST_F(FlowTest, TheGlobeTurnsUnderTheFingerAndATapEntersACity) {
    using Event = platform::window::Event;
    PlayUntil("home");
    TransitionHelper::ToEarth();
    PlayUntil("earth");
    auto globe = platform::scenes::FindActive("Globe")->transform();
    auto icon = globe->Find("City1");
    auto at = [](platform::Vector3 place) { return platform::Vector2(platform::Camera::Main()->WorldToScreen(place)); };
    auto send = [&](Event::Kind kind, platform::Vector2 pixels) {
        platform::window::Post({.kind = kind, .pointer = 1, .position = pixels});
        Play(0.06f);
    };

    auto middle = at(globe->position());
    send(Event::Kind::PointerDown, middle);
    send(Event::Kind::PointerMove, middle + platform::Vector2(20, 0));
    EXPECT_NEAR(platform::Angle(globe->forward(), platform::Forward), 6, 0.1f);
    send(Event::Kind::PointerUp, middle);

    send(Event::Kind::PointerDown, at(icon->position()));
    PlayUntil("game");
    EXPECT_EQ(OpenCity::CityAreaBlockManager::Instance().Data->CityId, 1);
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::MAXDIFFCULT), 1);
}

TEST_F(FlowTest, TheGlobeLocksCitiesThatWereMadeToday) {
    PlayUntil("home");
    auto& cities = OpenCity::CityAreaBlockManager::Instance();
    cities.Init(GameContext::game->config.openCityConfig, 3);
    cities.Data->lastCreateTimes = {Now, Now, Now};
    GameContext::worldDifficulty = 3;
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::MAXDIFFCULT, 3);
    TransitionHelper::ToEarth();
    PlayUntil("earth");
    EXPECT_TRUE(IsSeen("Globe/City1/Lock"));
    EXPECT_FALSE(IsSeen("Globe/City2/Lock") || IsSeen("Globe/City3/Lock")) << "the player is working on these";
}

} // namespace
} // namespace Tessar
