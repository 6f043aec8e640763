// A whole run with the game's own content: through all rooms of its layers, past the boss, and home.

#include "app/audio_manager.h"
#include "app/game.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "dungeon/npc_tip.h"
#include "dungeon/room_check_box.h"
#include "enemies/enemy.h"
#include "enemies/enemy_manager.h"
#include "foundation/game_const.h"
#include "foundation/player_prefs_util.h"
#include "guide/tech_npc_tip.h"
#include "platform/physics/character_controller.h"
#include "tests/support/champion.h"
#include "tests/support/whole_game.h"
#include "ui/ui.h"
#include "ui/ui_hud.h"
#include "units/unit_physics.h"

namespace Tessar {
namespace {

using platform::Vector3;

using RunTest = WholeGame;

// In a long frame he rolls further than he is wide.
TEST_F(RunTest, NobodyPassesADoorUnnoticed) {
    // That is 11 units a second, so in one long frame he covers more than a whole unit without
    // touching the ground between.
    constexpr float LongFrame = 0.1f, Roll = 1.1f; // seconds; units that he rolls in it
    Start(R"({"playGameRoomId": [2, 3], "Difficulty": 1, "startEnemyId": 0})");
    ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
    auto& dungeon = *SceneMain::Instance().Dungeon;
    auto first = dungeon.CurrentRoom;
    Vector3 before = first->PostAisle->prevCheckBox->transform()->position();
    Vector3 behind = first->PostAisle->postCheckBox->transform()->position();
    // The door is taken as the point halfway between the two check boxes, and the way points from
    // the current room into the next one.
    Vector3 door = (before + behind) * 0.5f, way = platform::Normalize(behind - before);
    // Shifting the start by 0.15 up to 1.05 gives eight passes, so his landing places sweep the
    // whole length of a roll and one of them falls close to any spot near the door.
    for (float start = 0; start < Roll; start += 0.15f) {
        SCOPED_TRACE(start);
        // The pass before ended in the next room, so the dungeon has to be told again that he is
        // in the first.
        dungeon.EnterRoom(first);
        // With a start of 0 he is seen at -2.2, -1.1, 0, 1.1 and 2.2 from the door, and nowhere
        // between.
        for (float at = start - 2 * Roll; at < 3; at += Roll) {
            GameContext::hero->transform()->SetPosition(Vector3(door.x, 0, door.z) + way * at);
            game->engine().Frame(LongFrame);
        }
        EXPECT_EQ(dungeon.CurrentRoom, first->PostAisle->postRoom);
        // Whatever the next room has called up must not be left over for the following pass.
        EnemyManager::Instance().ClearAllEnemies();
    }
}

TEST_F(RunTest, ArrowsPointAtTheLastFiveEnemies) {
    Start(R"({"playGameRoomId": [2, 3], "Difficulty": 1, "startEnemyId": 0})");
    ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
    Vector3 place = GameContext::hero->transform()->position();
    // Six are one more than the arrows will point at, so the first count has to be zero.
    for (int i = 0; i < 6; ++i)
        EnemyManager::Instance().CreateEnemyById(1001, place, nullptr, OpenCity::EnemyBorthType::Direct);
    Seconds(0.1f);
    auto enemies = EnemyManager::Instance().GetAliveEnemyList();
    for (auto& enemy : enemies) { // out of his sight, from where no room takes them back
        enemy->Physics->CharCtrl()->SetEnabled(false);
        enemy->transform()->SetPosition(place + Vector3(50, 0, 0));
    }
    // Counts only arrows that are switched on, as the list may also hold ones that aren't in use.
    auto arrows = [] {
        return std::ranges::count_if(UI::Panel<UIHUD>()->enemyArrList,
                                     [](auto& arrow) { return arrow.sceneObject->activeSelf(); });
    };
    Seconds(0.1f);
    EXPECT_EQ(arrows(), 0);
    // The list is a copy, so it stays valid here. One from its middle goes, which leaves five, and
    // now each of them needs an arrow.
    EnemyManager::Instance().DespwanEnemy(enemies.at(2));
    Seconds(0.1f);
    EXPECT_EQ(arrows(), 5);
}

TEST_F(RunTest, TheMechanicsOfAWorkshopTalkWhileTheHeroIsThere) {
    Start(R"({"playGameRoomId": [2, 3], "Difficulty": 1, "startEnemyId": 0})");
    ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
    auto& dungeon = *SceneMain::Instance().Dungeon;
    auto first = dungeon.CurrentLayer->GetRoom(0), second = dungeon.CurrentLayer->GetRoom(1);
    auto shop = ResourceManager::Instance().Instantiate("Prefabs/Room/Room/1/20/Room_12.prefab", second->transform());
    shop->transform()->SetLocalPosition(second->LocalCenter());
    // Long enough for two whole intervals, so a quiet one at the start can't be mistaken for
    // silence.
    float turn = shop->GetComponent<NpcTip>()->interval * 2 + 0.2f; // silence, and one who talks
    auto bubbles = [] {
        return std::ranges::count_if(UI::Panel<UIHUD>()->hudTalkMap,
                                     [](auto& bubble) { return bubble.sceneObject->activeSelf(); });
    };
    // Sets the current room and the hero's place separately, so that he can stand in the workshop
    // while the dungeon holds him to be in another room.
    auto stand = [&](platform::Ref<Room> room, Vector3 place) {
        dungeon.EnterRoom(room);
        GameContext::hero->transform()->SetPosition(place);
        Seconds(1); // the camera comes along
    };
    auto middle = shop->transform()->position();
    // The second round shows that the talk starts again after he has been away.
    for (int visit : {1, 2}) {
        SCOPED_TRACE(visit);
        // He is right beside the mechanics, but the first room is current: nearness alone must not
        // make them talk.
        stand(first, middle); // as if there were no wall
        EXPECT_FALSE(FramesUntil(turn, [&] { return bubbles() > 0; }));
        stand(second, middle);
        // Exactly one bubble, as they take turns.
        EXPECT_TRUE(FramesUntil(turn, [&] { return bubbles() == 1; }));
        // Now the room is the right one, but he stands 12 units off.
        stand(second, middle - Vector3(0, 0, 12));
        EXPECT_FALSE(FramesUntil(turn, [&] { return bubbles() > 0; })) << "he sees nobody who talks";
    }
}

TEST_F(RunTest, FromTheFirstRoomPastTheBossAndHome) {
    Start(R"({"playGameRoomId": [2, 3], "Difficulty": 1, "startEnemyId": 0})");
    Champion champion(game->engine());
    auto seen = champion.Cross();
    EXPECT_EQ(GameContext::curScene, SceneType::Hall) << testing::PrintToString(seen);
    // Champion gathers the music heard on the way, so this also proves that the boss's room was
    // entered.
    EXPECT_TRUE(champion.music.contains(AudioManager::Instance().BGMConfig->BossRoomId)) << "the boss has his own";
    // What Cross returns must never fall from one entry to the next, and has to end at 100 or
    // more.
    EXPECT_TRUE(std::ranges::is_sorted(seen));
    EXPECT_GE(seen.back(), 100);
}

// Whoever skipped the tutorial meets robots that teach, until the first layer is over.
TEST_F(RunTest, TheFirstLayerTeaches) {
    // Has to be set before the start, since the rooms are built with it in mind.
    PlayerPrefsUtil::SetInt(GamePlayerPrefs::TECH, 2);
    Start(R"({"playGameRoomId": [2, 3], "Difficulty": 1, "startEnemyId": 0})");
    ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
    auto& dungeon = *SceneMain::Instance().Dungeon;
    for (int i = 0; i < 4; ++i) {
        SCOPED_TRACE(i);
        auto room = dungeon.CurrentLayer->GetRoom(i);
        dungeon.EnterRoom(room);
        // An event room is the only kind that may do without a robot.
        ASSERT_TRUE(room->TechNPCTip || room->RoomStyle == RoomStyle::Event);
        // The enemies of the rooms visited so far are still about, so he gets his health back
        // before each stop.
        GameContext::hero->FullHp();
        if (auto* robot = room->TechNPCTip.get()) {
            GameContext::hero->transform()->SetPosition(robot->sceneObject->transform()->position() + Vector3(1, 0, 0));
            // An index of zero or more means that the robot has a bubble on the screen.
            EXPECT_TRUE(FramesUntil(2, [&] { return robot->hudIndex >= 0; })) << "it is silent";
        }
        Seconds(2);
    }
    // Four rooms were entered without a fight, and their enemies would otherwise all meet the
    // champion at once.
    EnemyManager::Instance().ClearAllEnemies();
    EXPECT_GE(Champion(game->engine()).Cross().back(), 100);
    // The value of 2 from the beginning must be gone after the run, so that the next one doesn't
    // teach again.
    EXPECT_EQ(PlayerPrefsUtil::GetInt(GamePlayerPrefs::TECH), 0);
}

} // namespace
} // namespace Tessar
