// What a run has given stays given: whoever comes back to it after a break finds the rest.

#include "app/data/affix_config.h"
#include "app/data/difficulty_tables.h"
#include "app/scene_ctrl.h"
#include "app/scene_main.h"
#include "app/transition_helper.h"
#include "dungeon/boss_room.h"
#include "dungeon/drop_manager.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_ctrl.h"
#include "enemies/bosses/boss_common.h"
#include "services/login_ctrl.h"
#include "tests/support/at_the_server.h"
#include "tests/support/open_trials.h"
#include "tests/support/run.h"
#include "ui/ui.h"
#include "ui/ui_main.h"

namespace Tessar {
namespace {

using platform::Ref;
using platform::Vector3;

// Plays against a server that keeps the run, so quitting is tested by logging in again and looking
// at what has come back. Begin() starts a run from the hall and Resume() returns to it.
struct KeptRunTest : AtTheServer {
    KeptRunTest() {
        Game::Instance().config.needGuide = false;
        OpenTrials(server);
        Resume(SceneType::Hall);
    }
    // Checks that the login leads him to the given place. A failed ASSERT leaves this helper only
    // and not the test, and hero then keeps its former value.
    void Resume(SceneType place) {
        LogIn();
        Login::LoginCtrl::Instance().TocGameLogin(login);
        Seconds(1);
        ASSERT_TRUE(StandsFreeIn(place));
        hero = GameContext::hero;
    }
    void Begin(std::shared_ptr<Model::DungeonVo> run) {
        // The run is handed over before the scene changes. Knows() later reads the server's own
        // copy of it, not this object.
        RoomCtrl::Instance().TosUpdateCopy(*run);
        SceneCtrl::Instance().TosChangeScene(Proto::SceneTypePo::Copy);
        TransitionHelper::ToNewBattle(run);
        Seconds(1);
        ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
        hero = GameContext::hero;
    }
    // room is an index within the current layer. A run must have begun, since roomCopy is followed
    // without a check.
    bool Knows(int room) { // the server, that it is complete
        bool known = false;
        server.ForEachPlayer(
            [&](Server::Player& player) { known = player.Game().roomCopy->curLayer->rooms[room]->complete; });
        return known;
    }
    static bool Lies(FlyItemType kind) {
        return std::ranges::any_of(DropManager::Instance().flyItemMap[static_cast<size_t>(kind)],
                                   [](auto& item) { return item->BIsAwake; });
    }
    static MapLayer& Layer() { return *SceneMain::Instance().Dungeon->CurrentLayer; }

    // Goes to whatever stands in the room, and takes what is there. False when there was nothing.
    bool Take(Ref<EventRoom> room, const char* part) {
        SceneMain::Instance().Dungeon->EnterRoom(room);
        DropManager::Instance().ClearAll();
        auto thing = room->transform()->Find(part);
        hero->transform()->SetPosition((thing ? thing->position() : room->Center()) + Vector3(0, 0, -1));
        Seconds(0.2f);
        auto main = UI::Panel<UIMain>();
        bool offered = main->HaveHandleAction();
        // Some kinds need several presses until they are complete; five is the limit, so a room
        // that never ends can't hang the test.
        for (int press = 0; press < 5 && !room->complete && main->HaveHandleAction(); ++press) main->DoHandleAction();
        for (auto& enemy : EnemyManager::Instance().GetAliveEnemyList()) Strike(*enemy, 99999);
        auto dropped = [] { return !DropManager::Instance().dropObjects.empty() || Lies(FlyItemType::Gold); };
        // A cooler drops nothing, so having been offered something also counts. A used-up room
        // must neither drop nor offer.
        return FramesUntil(1.5f, dropped) || offered;
    }
};

TEST_F(KeptRunTest, NoRoomGivesItsGoodsTwice) {
    struct {
        RoomEventType kind;
        const char* part;
    } rooms[] = {{RoomEventType::Crate, "Element/Crate"},
                 {RoomEventType::CrateSelect, "Element/Crate_2"},
                 {RoomEventType::GoldMonster, "Element/Monster"},
                 {RoomEventType::WaterCooler, "WaterCooler"},
                 {RoomEventType::Food, "Element/colliders/collider1"},
                 {RoomEventType::Shield, "Element/colliders/collider1"},
                 {RoomEventType::Gamble, "Element/colliders/collider1"}};
    auto run = MakeRun(RoomHelper::GenLayerStyles({1, 2}),
                       {RoomStyle::Start, RoomStyle::Event, RoomStyle::Event, RoomStyle::Event, RoomStyle::Event,
                        RoomStyle::Event, RoomStyle::Event, RoomStyle::Event, RoomStyle::End});
    // ++i skips the Start room, so the seven kinds go to rooms 1 to 7 in the order of the list;
    // the loops below rely on the same numbering.
    for (int i = 0; auto& [kind, part] : rooms) run->curLayer->rooms[++i]->eventData = {static_cast<int>(kind), {}};
    Begin(run);
    for (bool again : {false, true}) {
        for (int i = 0; auto& [kind, part] : rooms) {
            SCOPED_TRACE(static_cast<int>(kind));
            auto room = platform::RefCast<EventRoom>(Layer().GetRoom(++i));
            ASSERT_TRUE(room);
            EXPECT_EQ(room->complete, again) << "he has only come near";
            EXPECT_EQ(Take(room, part), !again);
            // Logging in before the server knows could bring back an unfinished room, which the
            // second pass would then find full.
            if (!again) Wait([&] { return Knows(i); });
        }
        if (!again) Resume(SceneType::Copy);
    }
}

// In between he could quit, and fight and be paid once more.
TEST_F(KeptRunTest, BossesLeaveTheirLootWhenTheLastOneIsBeaten) {
    auto run = MakeRun(RoomHelper::GenLayerStyles({1, 2}), {RoomStyle::Start, RoomStyle::Boss});
    auto& place = *run->curLayer->rooms[1];
    place.sizeX = place.sizeY = 2;
    place.bossId = 7161;
    // The second boss comes as an enemy wave, so two bosses share the room and the death of the
    // first must not end it.
    place.enemyWaves = {{{{{7171, 1}}}}};
    Game::Instance().config.skipBossAnim = true;
    Begin(run);
    auto room = Layer().GetRoom(1);
    SceneMain::Instance().Dungeon->EnterRoom(room);
    hero->transform()->SetPosition(room->Center() + Vector3(0, 0, -12));
    Give(Buff::BuffType::ST_Invincible, {});
    // Both must be alive before the first is struck, or it would already be the last one.
    ASSERT_TRUE(FramesUntil(12, [] { return EnemyManager::Instance().GetAliveRoomBossCount(nullptr) == 2; }));
    for (int id : {7161, 7171}) {
        SCOPED_TRACE(id);
        auto boss = platform::RefCast<Boss_Common>(EnemyManager::Instance().GetEnemyById(id));
        ASSERT_TRUE(boss && boss->Sensitize);
        Strike(*boss, 99999);
        bool last = id == 7171;
        // After the first boss this waits the full 6 s and must see no gold. After the second gold
        // has to come, and the portal has to stand by then.
        EXPECT_EQ(FramesUntil(6, [] { return Lies(FlyItemType::Gold); }), last);
        EXPECT_EQ(room->transform()->Find("Portal") != nullptr, last) << "the way out opens in the same moment";
    }
    Wait([&] { return Knows(1); });
}

TEST_F(KeptRunTest, WhoQuitsInTheNextLayerComesBackToIt) {
    Begin(MakeRun(RoomHelper::GenLayerStyles({1, 2}), {RoomStyle::Start, RoomStyle::End}));
    TransitionHelper::ToNextBattle();
    LoadInto("game");
    ASSERT_TRUE(StandsFreeIn(SceneType::Copy));
    Resume(SceneType::Copy);
    EXPECT_EQ(SceneMain::Instance().Dungeon->CurrentLayerIndex, 1);
}

TEST_F(KeptRunTest, ALayerIsAsHardAsItsRowSaysUntilTheHeroLeaves) {
    constexpr int FasterEnemies = 303, LessLife = 308;
    int life = hero->HpMax();
    auto run = MakeRun(RoomHelper::GenLayerStyles({1, 2, 3}), {RoomStyle::Start, RoomStyle::End}, 6);
    run->affixIds = {LessLife};
    // Layers count from 0, so this is the third, and with the run's 6 row 603 is expected. The run
    // itself carries LessLife only, so FasterEnemies has to come from the layer's row, listed
    // after the run's own.
    run->curLayer->index = 2;
    Begin(run);
    ASSERT_TRUE(Layer().LevelDifficulty);
    EXPECT_EQ(Layer().LevelDifficulty->id, 603);
    std::vector<int> affixes;
    for (auto& affix : Layer().AffixConfigs) affixes.push_back(affix->id);
    EXPECT_THAT(affixes, testing::ElementsAre(LessLife, FasterEnemies));
    EXPECT_LT(hero->HpMax(), life);
    TransitionHelper::ToHall();
    ASSERT_TRUE(StandsFreeIn(SceneType::Hall));
    // The smaller HpMax comes from the run's affix and must not follow him into the hall.
    EXPECT_EQ(hero->HpMax(), life);
}

} // namespace
} // namespace Tessar
