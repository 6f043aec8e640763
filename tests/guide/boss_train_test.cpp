// Boss training, from the hall's portal to the way home.

#include "app/audio_manager.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "dungeon/door_trigger.h"
#include "dungeon/drop_manager.h"
#include "guide/boss_train_helper.h"
#include "guide/boss_train_scene.h"
#include "net/proto/dungeon_generated.h"
#include "services/boss_train_ctrl.h"
#include "services/package_mgr.h"
#include "tests/support/in_the_hall.h"
#include "tests/support/message.h"
#include "ui/ui.h"
#include "ui/ui_difficulty_select_boss_train.h"

namespace Tessar {
namespace {

using Type = Proto::BossTrainRoomTypePo;

// Starts each test in the hall with difficulty 1 and an empty record of the run. Run gives that
// record, Scene and Room give the objects in the loaded scene. These two follow pointers without
// asking, so Arrive has to come first.
struct BossTrainTest : InTheHall {
    BossTrainTest() {
        GameContext::worldDifficulty = 1;
        GameContext::bossTrainData = std::make_shared<BossTrainVo>();
    }
    BossTrainVo& Run() { return *GameContext::bossTrainData; }
    BossTrainScene& Scene() { return *SceneMain::Instance().BossTrainScene; }
    BossTrainRoom& Room(int index) { return *Scene().RoomAt(index); }
    static bool HearsBossMusic() {
        auto& audio = AudioManager::Instance();
        return audio.GetCurBGMIndex() == audio.BGMConfig->BossRoomId;
    }
    bool DoorWorks(int index) { return Room(index)._doorTrigger->gameObject()->activeSelf(); }

    // Waits for the scene, for the hero to take input and for the mask to go, since a step taken
    // earlier could fall into the transition. A failed assertion leaves just this helper, and the
    // calling test goes on.
    void Arrive() {
        ASSERT_TRUE(FramesUntil(30, [&] {
            return SceneMain::Instance().BossTrainScene && hero->EnableInput() && !UI::IsOpened(UI::UIMASK);
        }));
    }
    void WalkInto(int index) {
        // He is set down inside the trigger and does not walk there, so closed doors on the way do
        // not matter and a test can go straight to room 5.
        hero->transform()->SetPosition(Room(index)._enterTrigger->transform()->position() - platform::Vector3(0, 1, 0));
        ASSERT_TRUE(FramesUntil(0.3f, [&] { return Scene().curRoom == &Room(index); }));
    }
};

TEST_F(BossTrainTest, ARunIsARowOfFightsEachWithItsReward) {
    Run().challengeCount = 2;
    // A leftover from an earlier run, which generating a new one must set back to 0, while the
    // count of challenges has to stay.
    Run().reliveTimes = 3;
    BossTrainHelper::GenerateBossTrain(Run(), 4);
    std::vector<Type> types;
    for (auto& room : Run().rooms) types.push_back(room.type);
    EXPECT_THAT(types, testing::ElementsAre(Type::Start, Type::Boss, Type::Crate, Type::Boss, Type::Crate, Type::Boss,
                                            Type::Crate));
    // Fights stand at 1, 3 and 5, each with its crate behind it, so index 3 is the second fight
    // and has level 2.
    EXPECT_EQ(Run().rooms[3].level, 2);
    EXPECT_THAT(Run().rooms[1].extraBossIds, testing::IsEmpty());
    // At difficulty 4 the last fight brings one extra boss, either of two, and the first fight
    // none.
    EXPECT_THAT(Run().rooms[5].extraBossIds, testing::ElementsAre(testing::AnyOf(7161, 7171)));
    EXPECT_EQ(Run().challengeCount, 2);
    EXPECT_EQ(Run().reliveTimes, 0);
}

TEST_F(BossTrainTest, TheHeroFightsHisWayFromDoorToDoor) {
    BossTrainHelper::OpenEntry(); // his first time: no question
    Arrive();
    EXPECT_EQ(Run().difficulty, 1);
    EXPECT_TRUE(HearsBossMusic());
    std::vector<float> places;
    for (auto& room : Scene().roomList) places.push_back(room->transform()->localPosition().z);
    // The way to a fight is 22.5 long and the way to a crate 21.05, in turns: 22.5, then 43.55,
    // then 66.05 and so on.
    EXPECT_THAT(places, testing::Pointwise(testing::FloatNear(0.01f),
                                           std::vector<float>{0, 22.5f, 43.55f, 66.05f, 87.1f, 109.6f, 130.65f}));
    EXPECT_TRUE(DoorWorks(0));

    WalkInto(1);
    EXPECT_FALSE(DoorWorks(0));
    // A fight shuts the way back and the way on. The way on opens again when the boss has fallen.
    EXPECT_FALSE(DoorWorks(1));
    Seconds(3);
    auto bosses = EnemyManager::Instance().GetAliveEnemyList();
    ASSERT_EQ(bosses.size(), 1u);
    EXPECT_EQ(bosses[0]->id, Run().rooms[1].mainBossId);
    Strike(*bosses[0], 1'000'000);
    EXPECT_TRUE(FramesUntil(10, [&] { return DoorWorks(1); }));
    EXPECT_TRUE(HearsBossMusic()) << "the next one waits";

    // Emptied first, so that the energy found afterwards must come from entering the reward room.
    Stats().ep = 0;
    WalkInto(2);
    EXPECT_GE(Stats().ep, 100);
    EXPECT_FALSE(DoorWorks(1));
    // With nobody to fight, the way on is open at once. Just the way back has closed.
    EXPECT_TRUE(DoorWorks(2));
}

TEST_F(BossTrainTest, NobodyPassesARewardAlongTheWalls) {
    BossTrainHelper::Begin(1);
    Arrive();
    // The first reward room is passed along one wall and the last one along the other.
    for (auto [index, side, key] : {std::tuple(2, -1.0f, Hands::KeyA), {6, 1.0f, Hands::KeyD}}) {
        SCOPED_TRACE(index);
        auto middle = Room(index).transform()->position();
        hero->transform()->SetPosition(middle + platform::Vector3(6.4f * side, 0, -6.4f)); // a corner beside the door
        Stats().ep = 0;
        Hands hands;
        hands.Hold({key});
        Seconds(0.3f);
        // He must not have been noticed yet, or the walk that follows would prove nothing.
        ASSERT_NE(Scene().curRoom, &Room(index));
        hands.Hold({key, Hands::KeyW});
        // The side key stays down, which presses him against the wall until he is beyond the
        // middle of the room.
        ASSERT_TRUE(FramesUntil(5, [&] { return hero->transform()->position().z > middle.z; }));
        hands.Hold({});
        EXPECT_EQ(Scene().curRoom, &Room(index));
        EXPECT_GE(Stats().ep, 100);
        Seconds(0.2f);
    }
}

TEST_F(BossTrainTest, OfTwoBossesTheSecondOpensTheDoorAndEachLeavesEnergy) {
    BossTrainHelper::Begin(4);
    Arrive();
    WalkInto(5);
    Give(Buff::BuffType::ST_HpMax, {"5000"}); // one of them fights on while the other falls
    Seconds(3);
    auto bosses = EnemyManager::Instance().GetAliveEnemyList();
    ASSERT_EQ(bosses.size(), 2u);
    for (auto& boss : bosses) {
        // Asked again after the first boss has fallen, when the door must still be shut.
        EXPECT_FALSE(DoorWorks(5));
        Strike(*boss, 1'000'000);
        DropManager::Instance().ClearAll(); // what he lost when he was hit
        EXPECT_TRUE(FramesUntil(15, [] {
            auto& energy = DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Energy)];
            return std::ranges::any_of(energy, [](auto& drop) { return drop->BIsAwake; });
        }));
        // Waits until this boss is gone before the next is struck. The reference may turn null
        // when his object is destroyed, so it is asked first.
        FramesUntil(15, [&] { return !boss || !boss->bIsActive; });
    }
    EXPECT_TRUE(DoorWorks(5));
}

TEST_F(BossTrainTest, ARoomWithoutItsBossIsNoTrap) {
    // The run is generated here and not started with Begin, so that the plan can be changed before
    // the scene is built from it.
    BossTrainHelper::GenerateBossTrain(Run(), 1);
    Run().rooms[1].mainBossId = 7999;
    TransitionHelper::ToBossTrain();
    Arrive();
    WalkInto(1);
    // The door opens although nobody was beaten, else the hero could never leave the room.
    EXPECT_TRUE(DoorWorks(1));
    EXPECT_THAT(log.TakeErrors(), testing::Contains(testing::HasSubstr("no boss came")));
}

TEST_F(BossTrainTest, ALateRewardComesOutOfTheCrateBehindTheHero) {
    BossTrainHelper::Begin(1);
    Arrive();
    WalkInto(2);
    WalkInto(3);
    Proto::EnterBossTrainRoomTocT answer;
    answer.award = std::make_unique<Proto::AwardPoT>();
    answer.award->gold = 25;
    answer.update = std::make_unique<Proto::UpdateItemPoT>();
    answer.update->gold = 777;
    // The answer is handed straight to the controller, when the hero already stands in the next
    // room.
    BossTrainCtrl::Instance().TocEnterRoom(Message<Proto::EnterBossTrainRoomToc>(answer));
    Frame();
    EXPECT_TRUE(Room(2)._crateAnim->IsInState("Open"));
    // The update carries the new total, so the purse is set to 777. The award of 25 is not added
    // on top.
    EXPECT_EQ(PackageMgr::Instance().gold, 777);
    int coins = 0;
    for (auto& coin : DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Gold)])
        coins += coin->BIsAwake;
    // 25 gold falls as 10, 10 and 5.
    EXPECT_EQ(coins, 3) << "stacks of ten";
    Seconds(15);
    EXPECT_EQ(PackageMgr::Instance().gold, 777) << "the coins are only to be seen";
}

// Broken off in a fight: it begins anew. What the server sends may make no sense.
TEST_F(BossTrainTest, AnInterruptedRunGoesOnBeforeItsFight) {
    // Recorded in fight 3, he begins at crate 2 before it. Crate 4 is no fight and stays. 99 is
    // cut to the last room, 6, and -5 to the first, 0.
    for (auto [recorded, begins] : {std::pair(3, 2), {4, 4}, {99, 6}, {-5, 0}}) {
        BossTrainHelper::GenerateBossTrain(Run(), 1);
        Run().curRoomIndex = recorded;
        TransitionHelper::ToBossTrain();
        Seconds(1);
        Arrive();
        EXPECT_EQ(Scene().curRoom, &Room(begins));
        // The first room has no door behind it, and the order of the two conditions keeps index -1
        // from being looked up.
        EXPECT_TRUE(begins == 0 || !DoorWorks(begins - 1));
        TransitionHelper::ToHall();
        Seconds(1);
    }
}

TEST_F(BossTrainTest, OneMoreThanTheHardestThatWasWonCanBeChosen) {
    // Having won 2 opens 3. Having won 6 opens nothing further, as the choice ends there.
    for (auto [won, open] : {std::pair(2, 3), {6, 6}}) {
        Run().maxCompleteDifficulty = won;
        BossTrainHelper::OpenEntry();
        auto panel = UI::Panel<UIDifficultySelectBossTrain>();
        ASSERT_TRUE(panel && panel->IsOpen());
        panel->OnNextClick();
        // The index is a place in the panel's list, and the difficulty itself is what stands
        // there.
        EXPECT_EQ(panel->difficultys[panel->_selectIndex], open);
        panel->OnLastClick();
        EXPECT_EQ(panel->difficultys[panel->_selectIndex], open - 1);
    }
}

} // namespace
} // namespace Tessar
