// The ways between the scenes.

#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "city/city_area_block_manager.h"
#include "foundation/player_prefs_util.h"
#include "foundation/update_manager.h"
#include "guide/boss_scene.h"
#include "hall/hall.h"
#include "hall/select_player_model.h"
#include "platform/render/camera.h"
#include "platform/ui/text.h"
#include "services/training_vo.h"
#include "tests/support/in_the_hall.h"
#include "ui/ui.h"
#include "ui/ui_main.h"
#include "units/carrier.h"
#include "units/carrier_ctrl.h"

namespace Tessar {
namespace {

// A TransitionHelper call only sets off; GoInto then runs the frames until the named scene is
// reached and some seconds beyond. With 0 for these a test looks at the moment of arrival.
struct FlowTest : InTheHall {
    // Until the mask opens there.
    void GoInto(const std::string& scene, float more = 2) {
        LoadInto(scene);
        Seconds(more);
    }
    static bool IsSeen(const char* path) { return static_cast<bool>(platform::scenes::FindActive(path)); }
};

TEST_F(FlowTest, ToAnArenaAndBack) {
    EXPECT_TRUE(SceneMain::Instance().Hall);
    TransitionHelper::ToBossScene(7301);
    // Checked before any frame has run: his model goes with the call itself, not with the change
    // of scene.
    EXPECT_FALSE(hero->UnitModel->activeSelf());
    GoInto("BOSS_Scenes_1");
    EXPECT_EQ(GameContext::hero, hero) << "he comes along";
    EXPECT_EQ(GameContext::curScene, SceneType::Boss);
    EXPECT_FALSE(SceneMain::Instance().Hall);
    EXPECT_EQ(SceneMain::Instance().BossScene->BossId, 7301);
    EXPECT_TRUE(hero->UnitModel->activeSelf());

    // Without some loss first, the full values checked at home would prove nothing.
    hero->CostHealth(1);
    hero->CostEnergy(50);
    TransitionHelper::ToHall();
    GoInto("home");
    EXPECT_EQ(Stats().hp, hero->HpMax()) << "at home he recovers";
    EXPECT_EQ(Stats().ep, hero->EpMax());
    EXPECT_FALSE(SceneMain::Instance().BossScene);
    EXPECT_EQ(hero->transform()->position().z, SceneMain::Instance().Hall->BirthPosition.z);
}

TEST_F(FlowTest, WhoTookAnotherCharacterFindsHisOldOneInTheHallAgain) {
    auto& current = GameContext::game->config.curPlayerIndex;
    auto take = [&](int character) {
        hero->transform()->SetPosition(SceneMain::Instance().Hall->transform()->Find("Capsule")->position());
        Seconds(1); // who waits there comes out
        for (auto& stand : SceneMain::Instance().Hall->gameObject()->GetComponentsInChildren<SpacePlayerModel>(false))
            if (stand->playerIndex == character) return stand->SelectPerson();
        ADD_FAILURE() << "nobody offers character " << character;
    };
    take(2);
    EXPECT_EQ(current, 2);
    // From the hall to the hall: once it is loaded with character 2 in use, character 1 has to be
    // on offer.
    TransitionHelper::ToHall();
    GoInto("home", 8);
    take(1);
    EXPECT_EQ(current, 1);
    take(2);
    EXPECT_EQ(current, 2);
}

TEST_F(FlowTest, EachBossHasItsArena) {
    // Only the first element names std::pair, the braced ones take their type from it.
    for (auto& [boss, scene] :
         {std::pair(7311, "BOSS_Scenes_2"), {7271, "BOSS_Scenes_4"}, {7001, "Enemy_Test_Scenes"}}) {
        TransitionHelper::ToBossScene(boss);
        GoInto(scene);
        auto way = hero->transform()->position() - SceneMain::Instance().BossScene->BirthPosition;
        EXPECT_LT(platform::Length(way), 5) << "in one of them he walks in by himself";
    }
}

TEST_F(FlowTest, TheWayHomeByDrillYieldsToAnotherOne) {
    TransitionHelper::ToHallByDrill();
    Seconds(3);
    // Three seconds into the drill another way is chosen. The drill must give up its own target:
    // five seconds after the arrival, 2 in GoInto and 3 here, he is still in BossPlay.
    TransitionHelper::ToBossTrain();
    GoInto("BossPlay");
    Seconds(3);
    EXPECT_EQ(platform::scenes::Current().name(), "BossPlay");

    TransitionHelper::ToHallByDrill();
    GoInto("home");
}

// An answer of the server may turn him back in the middle of any frame.
TEST_F(FlowTest, WhoTurnsBackOnTheLoadingScreenComesHome) {
    // Each round turns back one frame later, from 0 to 11 frames after the loading screen has come
    // up, to meet different steps of the loading.
    for (int frames = 0; frames < 12; ++frames) {
        TransitionHelper::ToBossTrain();
        ASSERT_TRUE(FramesUntil(1, [] { return platform::scenes::Current().name() == "loading"; }));
        for (int i = 0; i < frames; ++i) Frame();
        // Runs ToHall from within the update of a frame, as an answer would, not between two
        // frames. The variable is needed to remove the same handler again after one frame, or each
        // later frame would set off anew.
        platform::Action answer = &TransitionHelper::ToHall;
        UpdateManager::Instance().AddHandler(answer);
        Frame();
        UpdateManager::Instance().RemoveHandler(answer);
        GoInto("home", 0);
        EXPECT_TRUE(SceneMain::Instance().Hall) << "after " << frames << " frames";
    }
}

TEST_F(FlowTest, AnInterruptedDrillLeavesTheControlsFree) {
    TransitionHelper::ToHallByDrill();
    Seconds(1);
    // Fetched once and read again after the change of scene, so the main panel has to outlive it.
    // The assertion that follows makes sure that the drill had covered the controls, or the last
    // check would be empty.
    auto mask = UI::Get(UI::MAIN)->transform()->FindDeep("TouchMask");
    ASSERT_TRUE(mask->gameObject()->activeSelf());
    TransitionHelper::ToBossScene(7301);
    GoInto("BOSS_Scenes_1");
    EXPECT_FALSE(mask->gameObject()->activeSelf());
}

// Rewards and cutscenes show something else for a while, and cover the screen for it.
TEST_F(FlowTest, ShotsEndWithTheirSceneAndAnArrivalOutlivesAnotherMask) {
    auto somewhere = hero->transform();
    int shown = 0;
    GameContext::game->SetSublens({somewhere, somewhere, somewhere});
    // Adds 1 if this shot ever ends with its callback. The mask opened later adds 10, so the 10
    // expected below means that the mask reported once and the shot, cut off by the change of
    // scene, not at all; 11 would mean both.
    GameContext::game->SetSublens(somewhere, [&] { ++shown; });
    Seconds(0.5f);
    TransitionHelper::ToBossScene(7301);
    // Only 0.1 seconds after the arrival, so that the new mask comes while the arrival is still
    // under way; it must not take the place of what shows the hero and frees his controls.
    GoInto("BOSS_Scenes_1", 0.1f);
    UI::OpenMask([&] { shown += 10; });
    Seconds(4);
    EXPECT_EQ(shown, 10);
    EXPECT_TRUE(hero->UnitModel->activeInHierarchy());
    EXPECT_TRUE(hero->EnableInput());
    EXPECT_FALSE(UI::IsOpened(UI::UIMASK));
}

TEST_F(FlowTest, UnitsFindTheirWayAgainAfterTheTankBattle) {
    TransitionHelper::ToTankWar(1001);
    GoInto("tankWar");
    EXPECT_FALSE(GameContext::NavPlane->activeSelf());
    TransitionHelper::ToHall();
    // No GoInto before this: the plane is back as soon as he sets off, not on arrival.
    EXPECT_TRUE(GameContext::NavPlane->activeSelf());
}

// The hero is switched off while the city is built. Whatever covers the screen meanwhile, he is there afterwards.
TEST_F(FlowTest, TheHeroAppearsInTheCityWhenTheMaskHasOpened) {
    TransitionHelper::ToNewCity(1);
    while (platform::scenes::Current().name() != "loading") Frame();
    // Another mask over the loading screen, as a reward might open one. The hero's return must not
    // hang on which mask closes.
    UI::Open(UI::UIMASK);
    GoInto("game");
    EXPECT_EQ(GameContext::curScene, SceneType::City);
    EXPECT_TRUE(hero->gameObject()->activeSelf());
    EXPECT_TRUE(hero->UnitModel->activeSelf());
    EXPECT_FALSE(UI::IsOpened(UI::UIMASK));
}

// In the loading screen he neither listens nor is seen, and he arrives sound.
TEST_F(FlowTest, WhateverTheHeroDoesEndsWithTheScene) {
    // Puts an empty vehicle where he stands, waits for the main panel to offer it, and accepts the
    // offer as the player would.
    auto board = [&] {
        auto& vehicles = Carrier::CarrierCtrl::Instance();
        vehicles.CreateEmptyCarrier(1001, hero->transform()->position(), {});
        Seconds(0.1f);
        UI::Panel<UIMain>()->DoHandleAction();
    };
    auto fall = [&] {
        Stats().es = 0;
        Hit(1000);
    };
    // What he is doing when he is sent away, and for how long. The same fall is cut off at 0, 1
    // and 4 seconds, which catches different stages of a death; two cases leave while an earlier
    // departure or arrival is still going on, and there the later target has to win.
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
        {"hidden by the mask of an arena", [&] { TransitionHelper::ToBossScene(7311), GoInto("BOSS_Scenes_2", 0); },
         0.1f},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        c.act();
        Seconds(c.seconds);
        TransitionHelper::ToBossScene(7301);
        while (platform::scenes::Current().name() != "BOSS_Scenes_1") {
            Frame();
            // In the scene he is leaving he may still be seen; the two checks are for the loading
            // screen only.
            if (platform::scenes::Current().name() != "loading") continue;
            ASSERT_FALSE(hero->EnableInput());
            ASSERT_FALSE(hero->UnitModel->activeInHierarchy());
        }
        Seconds(5); // until the boss has been announced
        EXPECT_TRUE(hero->EnableInput());
        EXPECT_TRUE(hero->UnitModel->activeInHierarchy());
        EXPECT_TRUE(hero->IsAlive());
        EXPECT_FALSE(UI::IsOpened(UI::RELIVE));
        EXPECT_EQ(platform::time::Scale(), 1);
    }
}

// ---- in the hall

TEST_F(FlowTest, TheHallOffersWhatCanBeDoneWhereTheHeroStands) {
    auto main = UI::Panel<UIMain>();
    auto standAt = [&](const char* path) {
        hero->transform()->SetPosition(platform::scenes::FindActive(path)->transform()->position());
        Seconds(0.3f);
    };
    EXPECT_FALSE(main->HaveHandleAction());
    standAt("home/CurrentCity");
    ASSERT_TRUE(main->HaveHandleAction());
    EXPECT_NE(main->handleName->text, "出发") << "there is no city to go to";
    standAt("home/NewCity");
    EXPECT_EQ(main->handleName->text, "出发");
    standAt("home/CurrentCity");
    // He stood at NewCity before, and its offer must not take the one of CurrentCity along when it
    // goes.
    platform::scenes::FindActive("home/NewCity")->SetActive(false);
    EXPECT_TRUE(main->HaveHandleAction()) << "another way into a city has gone, not this one";
    main->DoHandleAction(); // there is no city yet
    EXPECT_TRUE(UI::IsOpened(UI::Dialog));
    EXPECT_EQ(GameContext::curScene, SceneType::Hall);
    UI::Close(UI::Dialog);

    UI::Close(UI::Dialog);
    GameContext::worldDifficulty = 1;
    GameContext::training = std::make_shared<TrainingVo>();
    standAt("home/Training/Zone");
    auto door = platform::scenes::FindActive("home/Training/Door");
    EXPECT_EQ(door->GetComponent<platform::Animator>()->CurrentState(), "HomeDoorOpen");
    main->DoHandleAction();
    EXPECT_TRUE(UI::IsOpened(UI::Difficulty_Select));
    UI::Close(UI::Difficulty_Select);

    EXPECT_FALSE(IsSeen("home/Stand"));
    standAt("home/Capsule");
    Seconds(1);
    EXPECT_TRUE(IsSeen("home/Stand")) << "he came near, and it opened";
    main->DoHandleAction();
    EXPECT_EQ(GameContext::game->config.curPlayerIndex, 2);
    EXPECT_FALSE(IsSeen("home/Stand"));
    EXPECT_TRUE(IsSeen("home/Char_01")) << "the one before waits where the hero was";
    hero->transform()->SetPosition({0, 0, -2});
    Seconds(0.3f);
    EXPECT_FALSE(main->HaveHandleAction());
}

TEST_F(FlowTest, WhatTheHallOffersStaysThere) {
    for (auto* place : {"home/Capsule", "home/BossTraining"}) {
        hero->transform()->SetPosition(platform::scenes::FindActive(place)->transform()->position());
        Seconds(1);
        EXPECT_TRUE(UI::Panel<UIMain>()->HaveHandleAction()) << place;
        TransitionHelper::ToBossScene(7301);
        GoInto("BOSS_Scenes_1");
        // An offer carried along would let him act on something in a scene that is gone.
        EXPECT_FALSE(UI::Panel<UIMain>()->HaveHandleAction()) << place;
        TransitionHelper::ToHall();
        GoInto("home", 7);
    }
}

TEST_F(FlowTest, WhoHasNeverBeenInACityIsShownTheWay) {
    auto isLed = [&] {
        // No arrow and an arrow switched off both mean that he isn't led; the first test also
        // guards the second from a null.
        auto arrow = hero->transform()->Find("GuideArrow");
        return arrow && arrow->gameObject()->activeInHierarchy();
    };
    auto home = [&] {
        TransitionHelper::ToHall();
        GoInto("home", 8);
    };
    auto leadsTo = [&](const char* path) {
        // Height is dropped before the angle is taken: a way of (3, 2, 4) counts as (3, 0, 4),
        // since the arrow is to turn over the ground only.
        auto way = platform::scenes::FindActive(path)->transform()->position() - hero->transform()->position();
        return platform::Angle(hero->transform()->Find("GuideArrow")->forward(), platform::Vector3(way.x, 0, way.z)) <
               1;
    };
    Frame();
    ASSERT_TRUE(isLed());
    hero->transform()->SetPosition({-6, 0, 4});
    Seconds(0.2f);
    EXPECT_TRUE(leadsTo("home/NewCity"));
    TransitionHelper::ToBossScene(7301); // that isn't a city
    GoInto("BOSS_Scenes_1");
    EXPECT_FALSE(isLed());
    home();
    EXPECT_TRUE(isLed());

    TransitionHelper::ToNewCity(1);
    GoInto("game");
    EXPECT_FALSE(isLed());
    home();
    EXPECT_FALSE(isLed()) << "he knows it";
    hero->transform()->SetPosition(platform::scenes::FindActive("home/CurrentCity")->transform()->position());
    Seconds(0.3f);
    EXPECT_EQ(UI::Panel<UIMain>()->handleName->text, "出发");

    // No city data but a difficulty reached: that alone must count as having been in a city.
    OpenCity::CityAreaBlockManager::Instance().Data = nullptr; // as an account that was made long ago
    GameContext::worldDifficulty = 1;
    home();
    EXPECT_FALSE(isLed());
}

// ---- the world globe

TEST_F(FlowTest, TheGlobeShowsTheCitiesThatThePlayerHasReached) {
    // The first number decides which cities show, one more than its value: 0 shows City1, 1 shows
    // City2 as well. The second is what the player has tapped so far, so 1 and 1 make City2 new,
    // while 1 and 2 make it known.
    auto visit = [&](int reached, int highestTapped) {
        GameContext::worldDifficulty = reached;
        PlayerPrefsUtil::SetInt(GamePlayerPrefs::MAXDIFFCULT, highestTapped);
        TransitionHelper::ToEarth();
        EXPECT_FALSE(GameContext::game->SceneLoadedAction);
        GoInto("earth");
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
    TransitionHelper::ToEarth();
    GoInto("earth");
    auto globe = platform::scenes::FindActive("Globe")->transform();
    auto icon = globe->Find("City1");
    auto at = [](platform::Vector3 place) { return platform::Vector2(platform::Camera::Main()->WorldToScreen(place)); };
    auto send = [&](Event::Kind kind, platform::Vector2 pixels) {
        platform::window::Post({.kind = kind, .pointer = 1, .position = pixels});
        Seconds(0.06f);
    };

    auto middle = at(globe->position());
    send(Event::Kind::PointerDown, middle);
    send(Event::Kind::PointerMove, middle + platform::Vector2(20, 0));
    // A drag of 20 pixels turns the globe by 6 degrees, 0.3 a pixel.
    EXPECT_NEAR(platform::Angle(globe->forward(), platform::Forward), 6, 0.1f);
    send(Event::Kind::PointerUp, middle);

    // Worked out after the turn, because the icon moved along with the globe. The press alone
    // enters the city, no release is sent.
    send(Event::Kind::PointerDown, at(icon->position()));
    GoInto("game");
    EXPECT_EQ(OpenCity::CityAreaBlockManager::Instance().Data->CityId, 1);
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::MAXDIFFCULT), 1);
}

TEST_F(FlowTest, TheGlobeLocksCitiesThatWereMadeToday) {
    auto& cities = OpenCity::CityAreaBlockManager::Instance();
    cities.Init(GameContext::game->config.openCityConfig, 3);
    // Written after Init, as it goes through Data, which Init sets up. All three times are the
    // present one, yet only City1 is locked.
    cities.Data->lastCreateTimes = {Now, Now, Now};
    GameContext::worldDifficulty = 3;
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::MAXDIFFCULT, 3);
    TransitionHelper::ToEarth();
    GoInto("earth");
    EXPECT_TRUE(IsSeen("Globe/City1/Lock"));
    EXPECT_FALSE(IsSeen("Globe/City2/Lock") || IsSeen("Globe/City3/Lock")) << "the player is working on these";
}

} // namespace
} // namespace Tessar
