// A layer as it stands in the scene, and what happens while the hero crosses it.

#include <gmock/gmock.h>

#include "app/audio_manager.h"
#include "app/data/difficulty_tables.h"
#include "app/data/drop_tables.h"
#include "app/scene_main.h"
#include "app/venue.h"
#include "dungeon/boss_room.h"
#include "dungeon/dungeon.h"
#include "dungeon/room_check_box.h"
#include "dungeon/room_ctrl.h"
#include "dungeon/room_manager.h"
#include "enemies/bosses/boss_common.h"
#include "foundation/timer.h"
#include "platform/physics/collider.h"
#include "tests/dungeon/in_a_dungeon.h"
#include "tests/support/run.h"

namespace Tessar {
namespace {

using platform::Vector3;

// Prefabs the layer is built from, by path. Layout 1 of the fight room has three places under
// "Monster", layout 2 has none, and the tests choose between them by `elementId`. The door
// colliders start disabled, so a door that is found enabled was shut by the code under test.
const std::map<std::string, std::string> Files = {
    {"Assets/Res/Prefabs/Room/Floor/Indoor/1/1/Floor_1.prefab", R"({"name": "Floor"})"},
    {"Assets/Res/Prefabs/Room/Wall/1/1/Wall_0_1.prefab", R"({"name": "Wall"})"},
    {"Assets/Res/Prefabs/Room/Wall/1/1/Wall_1_1.prefab",
     R"({"name": "Wall", "children": [{"name": "door", "BoxCollider": {"enabled": false}}]})"},
    {"Assets/Res/Prefabs/Room/Wall/1/boss/Wall_0_1.prefab", R"({"name": "Wall"})"},
    {"Assets/Res/Prefabs/Room/Wall/1/boss/Wall_1_1.prefab",
     R"({"name": "Wall", "children": [{"name": "door", "BoxCollider": {"enabled": false}}]})"},
    {"Assets/Res/Prefabs/Room/Floor/Indoor/1/boss/Boss.prefab", R"({"name": "Floor"})"},
    {"Assets/Res/Prefabs/Room/Room/1/boss/Boss.prefab", R"({"name": "Boss", "children": [{"name": "BossBorn"}]})"},
    {"Assets/Res/Prefabs/Room/Room/1/1/1/Room_1.prefab", R"({"name": "x", "children": [
        {"name": "CratePoint"}, {"name": "Monster", "children": [
        {"name": "1", "position": [2, 0, 0]}, {"name": "2"}, {"name": "3", "position": [5, 0, 5]}]}]})"},
    {"Assets/Res/Prefabs/Room/Room/1/1/1/Room_2.prefab", R"({"name": "without places for enemies"})"},
    {"Assets/Res/Prefabs/Room/RoomCheckCube.prefab",
     R"({"name": "Check", "BoxCollider": {"isTrigger": true, "size": [3, 2, 2]}, "children": [{"name": "Arrow"}]})"},
    {"Assets/Res/Prefabs/scenes/Interactive/Portal.prefab", R"({"name": "Portal"})"},
    {"Assets/Res/Prefabs/UI/UIMiniMap.prefab", R"({"name": "UIMiniMap"})"},
    {"Assets/Res/Prefabs/UI/UIBattleResult.prefab", R"({"name": "UIBattleResult"})"},
};

// Three rooms in a row: start, fight, end.
struct LayerTest : InADungeon {
    LayerTest() : InADungeon(Files) {
        world.WriteTable("RoomStyle", R"({"id": 1, "greatStyle": 1, "bossElementPref": "Boss.prefab",
                                          "bossFloorPref": "Boss.prefab"})");
        world.WriteTable("EventRoom", "");
        world.WriteTable("LevelDifficulty", "");
        world.WriteTable("DropLayerWeight", R"({"id": 1, "difficulty": 1, "layer": 1, "crateDropEnergy": 1})");
        // Created before the log is emptied, so that whatever it reports for want of sounds
        // doesn't count against tests that expect no errors.
        AudioManager::Instance(); // without sounds
        log.errors.clear();
        GameContext::curScene = SceneType::Copy;
    }
    // A derived destructor runs before the base is torn down, so the layer is cleared while the
    // world and the hero of InADungeon still exist. The dungeon may be null if a test never
    // entered one.
    ~LayerTest() override {
        if (auto& dungeon = SceneMain::Instance().Dungeon) dungeon->CurrentLayer->ClearAll();
    }
    // Passes `run` on through RoomCtrl before the dungeon is created, then enters the layer. Tests
    // that need a different run change `run` before they call this.
    Dungeon& Enter() {
        RoomCtrl::Instance().Data = run;
        SceneMain::Instance().CreateDungeon();
        SceneMain::Instance().Dungeon->EnterNextLayer();
        return *SceneMain::Instance().Dungeon;
    }
    // Looked up anew on each call, so it follows the dungeon of the latest Enter(). Room 1 must be
    // of the Battle kind for the cast; the boss test changes that kind and doesn't use this.
    static platform::Ref<BattleRoom> FightRoom() {
        return platform::RefCast<BattleRoom>(SceneMain::Instance().Dungeon->CurrentLayer->GetRoom(1));
    }
    // A shut door is one whose collider is on. The first door stands for the others.
    static bool Closed() { return RoomManager::Instance().doors[0]->GetComponent<platform::BoxCollider>()->Enabled(); }

    // One layer with a single style. The rooms have the indices 0 (start), 1 (fight) and 2 (end),
    // which the tests use throughout.
    std::shared_ptr<Model::DungeonVo> run = MakeRun({{.logicStyleId = 1, .greatStyle = 1, .smallStyle = 1}},
                                                    {RoomStyle::Start, RoomStyle::Battle, RoomStyle::End});
};

TEST_F(LayerTest, RoomsBecomeKnownAsTheHeroCrossesThem) {
    auto& dungeon = Enter();
    auto& layer = *dungeon.CurrentLayer;
    // Three rooms of one cell have 3 * 4 = 12 sides, and the two between neighbours are counted
    // once: 12 - 2 = 10.
    EXPECT_EQ(layer.WallList.size(), 10u) << "neighbours share one";
    EXPECT_EQ(layer.GetRoom(1)->RoomState, RoomState::Visible);
    EXPECT_EQ(layer.GetRoom(2)->RoomState, RoomState::Invisible);
    auto& door = *layer.AisleList[0];
    // A cell is 15 wide, so the wall between rooms 0 and 1 is at x = 15 and the middle of that
    // edge at z = 7.5. The boxes stand one unit to either side of it, at 14 and 16.
    EXPECT_EQ(door.prevCheckBox->transform()->position(), Vector3(14, 1, 7.5f));
    EXPECT_EQ(door.postCheckBox->transform()->position(), Vector3(16, 1, 7.5f));
    auto box = door.postCheckBox->gameObject()->GetComponent<platform::BoxCollider>();
    // The prefab's box is 3 wide and is cut to 2 here. With its centre moved by 1 it covers 0 to 2
    // from its own position, not -1 to 1, so it doesn't reach back towards the door.
    EXPECT_EQ(box->size.x, 2);
    EXPECT_EQ(box->center.x, 1) << "it begins there, and reaches into the room";

    // Calls the box's handler directly instead of walking the hero through the trigger.
    door.postCheckBox->enter(door.postCheckBox->GetRoom());
    EXPECT_EQ(dungeon.CurrentRoom, layer.GetRoom(1));
    EXPECT_EQ(layer.GetRoom(0)->RoomState, RoomState::Entered);
    EXPECT_EQ(layer.GetRoom(2)->RoomState, RoomState::Visible);
    EXPECT_FALSE(Closed()) << "nobody waits there";
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(LayerTest, AFightShutsTheDoorsAndIsRewardedOnce) {
    // One wave with two entries, each an enemy id and a count: 2 + 2 = 4 enemies for the three
    // places of layout 1.
    run->curLayer->rooms[1]->enemyWaves = {{{{{1, 2}, {2, 2}}}}};
    auto& dungeon = Enter();
    // The middle of room 1: 15 + 7.5 = 22.5. The reward would appear right there, which matters
    // for the crate's position further down.
    hero->transform()->SetPosition({22.5f, 0, 7.5f});
    dungeon.EnterRoom(dungeon.CurrentLayer->GetRoom(1));
    EXPECT_TRUE(Closed());
    EXPECT_TRUE(log.HasError("总数量大于")) << "four enemies, three places";
    EXPECT_FALSE(dungeon.CurrentLayer->AisleList[0]->prevCheckBox->gameObject()->activeSelf());
    EXPECT_EQ(FightRoom()->curWeaves, 0);

    auto& enemies = EnemyManager::Instance();
    // Asking while enemies are alive must change nothing; only after they are cleared may the same
    // call open the doors.
    enemies.CheckPlayerSearchState();
    EXPECT_TRUE(Closed()) << "they are still there";
    // The only wave has index 0, so 1 says that no further wave is due. Without this, clearing the
    // enemies wouldn't stand for the end of the fight.
    FightRoom()->curWeaves = 1;
    enemies.ClearAllEnemies();
    enemies.CheckPlayerSearchState();
    // Opens the doors a second time for the same victory. The crate count below proves that this
    // doesn't pay again.
    RoomManager::Instance().OpenRoomDoor(); // two fell at once
    EXPECT_FALSE(Closed());
    // The reward comes by timer, so 40 steps of 0.02 let 0.8 seconds pass, with a frame of the
    // world after each.
    for (int i = 0; i < 40; ++i) {
        Util::TimerManager::Instance().Update(0.02f, 0.02f);
        world.Frame();
    }
    ASSERT_EQ(Crates(*FightRoom()), 1);
    // CratePoint has no offset, so the crate belongs at x = 22.5, where the hero is. It is moved
    // two units along x to 24.5.
    EXPECT_EQ(FightRoom()->transform()->Find("Crate")->position(), platform::Vector3(24.5f, 0, 7.5f))
        << "the hero stands where it would come";
    // Leaves for the end room and comes back, in that order. A fight that was won must not start
    // again on the second visit.
    for (int room : {2, 1}) dungeon.EnterRoom(dungeon.CurrentLayer->GetRoom(room));
    EXPECT_FALSE(Closed()) << "it was won";
}

TEST_F(LayerTest, AFightToWhichNobodyCanComeOpensItsDoors) {
    using Waves = std::vector<Model::EnemyWaveVo>;
    // An enemy that exists, an id that doesn't, and a wave without entries. Only `one` can put
    // somebody into the room.
    const Model::EnemyWaveVo one{{{1, 1}}}, unknown{{{9, 1}}}, nobody;
    // Each case fails for its own reason: layout 2 has no places, the second wave list has nobody
    // in it, and the last has two waves in a row that must both be passed over.
    struct {
        const char* name;
        int layout;
        Waves waves;
    } cases[] = {
        {"no places", 2, {one}}, {"an empty wave", 1, {nobody}}, {"an enemy that isn't there", 1, {unknown, unknown}}};
    auto enter = [&](int layout, const Waves& waves) {
        run->curLayer->rooms[1]->elementId = layout;
        run->curLayer->rooms[1]->enemyWaves = waves;
        auto& dungeon = Enter();
        dungeon.EnterRoom(dungeon.CurrentLayer->GetRoom(1));
    };
    for (auto& c : cases) {
        enter(c.layout, c.waves);
        EXPECT_FALSE(Closed()) << c.name;
        // With no fight there is nothing to win, so an enemy's fall must not bring a crate, even
        // after the timers have run for a second.
        EnemyManager::Instance().CheckPlayerSearchState(); // a stray one falls there
        Util::TimerManager::Instance().Update(1, 1);
        EXPECT_EQ(Crates(*FightRoom()), 0) << c.name;
        // The fixture's destructor clears just the layer of the last dungeon, so each case has to
        // clear its own.
        SceneMain::Instance().Dungeon->CurrentLayer->ClearAll();
    }

    // A real wave followed by two that bring nobody. The doors shut for the first, and once it is
    // beaten they must not wait for the others.
    enter(1, {one, nobody, unknown});
    EXPECT_TRUE(Closed());
    FightRoom()->curWeaves = 1;
    EnemyManager::Instance().ClearAllEnemies();
    EnemyManager::Instance().CheckPlayerSearchState();
    EXPECT_FALSE(Closed()) << "the first wave was the last that can come";
    Util::TimerManager::Instance().Update(1, 1);
    EXPECT_EQ(Crates(*FightRoom()), 1);
}

TEST_F(LayerTest, ItsDifficultyDecidesWhatFalls) {
    world.Write("Assets/Res/Prefabs/Effect/GoldCoin.prefab", "{}");
    // The id is the `bossDropGroupID` set below, and a range with the single value 10 leaves
    // nothing to chance.
    world.WriteTable("Drop", R"({"id": 9, "DropType": 2, "goldRange": [10], "energyRange": []})");
    auto level = std::make_shared<LevelDifficultyCo>();
    level->weaponDropGroupID = 5;
    level->bossDropGroupID = 9;
    level->goldPlus = 7;
    level->goldMultiply = 2;
    Enter().CurrentLayer->LevelDifficulty = level;

    DropCo row;
    row.copyGroup = row.copyGoodsCount = 1;
    DropExtraParam extra;
    // TakeLevel answers with the level's weapon group and also copies its gold values into
    // `extra`, which the next two checks read.
    EXPECT_EQ(extra.TakeLevel(row), 5);
    EXPECT_EQ(extra.goldPlus, 7);
    EXPECT_EQ(extra.goldMultiply, 2);

    Boss_Common boss(7161);
    Venue::Here().DropBossLoot(boss, {});
    // Adds up what the coins are worth rather than counting them, as the sum may be spread over
    // several. The 10 from the table times `goldMultiply` of 2 makes 20; `goldPlus` of 7 has no
    // part in it.
    int gold = 0;
    for (auto& coin : DropManager::Instance().flyItemMap[static_cast<size_t>(FlyItemType::Gold)]) gold += coin->itemNum;
    EXPECT_EQ(gold, 20);
}

TEST_F(LayerTest, NoFightWhereNoneIsLeft) {
    // `{}` leaves the list absent, while `emplace()` makes one that is present but empty; both
    // must mean no fight.
    struct {
        const char* name;
        std::function<void(Model::RoomVo&)> change;
    } cases[] = {
        {"no list", [](auto& room) { room.enemyWaves = {}; }},
        {"empty list", [](auto& room) { room.enemyWaves.emplace(); }},
        {"won before the run was resumed",
         [](auto& room) {
             // `complete` stays set on the shared run, since later changes would replace only the
             // waves. Hence this case comes last.
             room.enemyWaves = {{{{{1, 1}}}}}, room.complete = true;
         }},
    };
    for (auto& c : cases) {
        c.change(*run->curLayer->rooms[1]);
        // Starts in the fight room itself, as a resumed run does. Room 0 then counts as entered
        // although nobody crossed it.
        run->curLayer->curRoomIndex = 1;
        auto& dungeon = Enter();
        EXPECT_EQ(dungeon.CurrentLayer->GetRoom(0)->RoomState, RoomState::Entered) << c.name;
        EXPECT_FALSE(Closed()) << c.name;
        RoomManager::Instance().OpenRoomDoor(); // a stray one falls there
        Util::TimerManager::Instance().Update(1, 1);
        EXPECT_EQ(Crates(*FightRoom()), 0) << c.name;
        dungeon.CurrentLayer->ClearAll();
    }
}

TEST_F(LayerTest, WhatABossRoomGivesTheHeroEndsWithTheLayer) {
    run->curLayer->rooms[1]->type = RoomStyle::Boss;
    auto& dungeon = Enter();
    // Has to be set before the room is entered, as the boss's introduction would be due then.
    GameContext::game->config.skipBossAnim = true;
    dungeon.EnterRoom(dungeon.CurrentLayer->GetRoom(1));
    EXPECT_TRUE(Closed());
    EXPECT_TRUE(hero->buffMgr->HasBuffType(Buff::BuffType::ST_ViewRgRate));
    // The hero outlives the layer, so a buff given by the room would stay on him if clearing the
    // layer didn't take it away.
    dungeon.CurrentLayer->ClearAll();
    EXPECT_FALSE(hero->buffMgr->HasBuffType(Buff::BuffType::ST_ViewRgRate));
}

TEST_F(LayerTest, ADamagedRunIsNotEntered) {
    // The run is sound except for one value in each case. The limits follow from the fixture: one
    // style, so layer index 1 is too high; three rooms, so room index 3 is too high; style id 99
    // isn't in the table.
    struct {
        const char* name;
        std::function<void(Model::DungeonVo&)> damage;
    } cases[] = {
        {"no layer", [](auto& run) { run.curLayer = nullptr; }},
        {"no style", [](auto& run) { run.layerStyles.clear(); }},
        {"a style that is gone", [](auto& run) { run.layerStyles[0].logicStyleId = 99; }},
        {"a layer beyond the last", [](auto& run) { run.curLayer->index = 1; }},
        {"a room beyond the last", [](auto& run) { run.curLayer->curRoomIndex = 3; }},
        {"an unknown kind of room", [](auto& run) { run.curLayer->rooms[1]->type = RoomStyle::Congratulation; }},
        {"a huge room", [](auto& run) { run.curLayer->rooms[1]->sizeX = 127; }},
    };
    for (auto& c : cases) {
        // Copying a run copies only the pointer to its layer, and copying a layer only the
        // pointers to its rooms, so each level needs its own copy. They are put back from the
        // outside in: the first case drops the layer pointer, which must be there again before the
        // layer can be written through it.
        auto sound = *run;
        auto layer = *run->curLayer;
        auto room = *layer.rooms[1];
        c.damage(*run);
        EXPECT_FALSE(Enter().CurrentRoom) << c.name;
        EXPECT_FALSE(log.TakeErrors().empty()) << c.name;
        *run = sound;
        *run->curLayer = layer;
        *run->curLayer->rooms[1] = room;
    }
    // The restored run is accepted, so the refusals above came from the damage and not from the
    // attempts before.
    EXPECT_TRUE(Enter().CurrentRoom);
}

} // namespace
} // namespace Tessar
