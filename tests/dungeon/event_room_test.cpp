// What can be used, bought and won in event rooms.

#include <gmock/gmock.h>

#include "app/data/affix_config.h"
#include "app/data/data_loader.h"
#include "app/data/room_tables.h"
#include "app/scene_main.h"
#include "dungeon/dungeon.h"
#include "dungeon/fight_rooms.h"
#include "dungeon/reward_rooms.h"
#include "dungeon/room_manager.h"
#include "dungeon/shop_room.h"
#include "dungeon/vendor_rooms.h"
#include "foundation/timer.h"
#include "platform/physics/collider.h"
#include "platform/render/world_text.h"
#include "platform/ui/text.h"
#include "services/package_mgr.h"
#include "tests/dungeon/in_a_dungeon.h"
#include "ui/ui.h"
#include "ui/ui_hud_tip.h"
#include "ui/ui_main.h"

namespace Tessar {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Files below is built from this at start-up, so it has to be defined first. Within this namespace
// the name hides the class, which would have to be written Tessar::Room.
const std::string Room = "Assets/Res/Prefabs/Room/Room/0/20/Room_";
// UIMain binds its coin texts and red points to one object, as no test here looks at them.
// handleName has a text of its own, What, because the prices are read from it. Names such as
// colliders/collider1, orobot and Crate_1 are looked up with Find, so they must match the tests.
const std::map<std::string, std::string> Files = {
    {"Assets/Res/Prefabs/UI/UIMain.prefab",
     R"({"name": "UIMain", "children": [{"name": "Button"}, {"name": "Gold", "Text": {}}, {"name": "What", "Text": {}}],
        "UIMain": {"_giftObj": "Gold", "packRedPoint": "Gold", "packFullObj": "Gold", "handleBtn_": "Button", "handleName": "What", "_goldTxt": "Gold", "_diamondTxt": "Gold",
                   "_tzCoinTxt": "Gold", "_yzCoinTxt": "Gold"}})"},
    {"Assets/Res/Prefabs/scenes/Interactive/WaterCooler.prefab", R"({"name": "WaterCooler"})"},
    {Room + "1.prefab", "{}"},
    {Room + "4.prefab",
     R"({"children": [{"name": "colliders", "children": [{"name": "collider1"}]},
                      {"name": "shelves", "children": [{"name": "FirePosition"}]}]})"},
    {Room + "5.prefab", R"({"children": [{"name": "Crate_1"}, {"name": "Crate_2"}, {"name": "Crate_3"}]})"},
    {Room + "7.prefab",
     R"({"children": [{"name": "orobot"}, {"name": "Monster", "children": [{"name": "1", "position": [4, 0, 0]}]}]})"},
    {Room + "8.prefab",
     R"({"children": [{"name": "orobot"}, {"name": "colliders", "children": [{"name": "collider1"}]}]})"},
    {Room + "10.prefab",
     R"({"children": [{"name": "orobot"}, {"name": "colliders", "children": [{"name": "collider1"}]}]})"},
};

// Opens the main panel so that a room can put its action there; tests then press it with
// DoHandleAction() or call the room's own method. The purse starts at 1000, from which the
// expected sums are counted.
struct EventRoomTest : InADungeon {
    EventRoomTest() : InADungeon(Files) {
        world.WriteTable("Item", R"(
            {"id": 3006, "gType": 3, "numMax": 9}, {"id": 3007, "gType": 3, "numMax": 9},
            {"id": 11, "gType": 2, "numMax": 1}, {"id": 12, "gType": 2, "numMax": 1},
            {"id": 13, "gType": 2, "numMax": 1, "buyPrice": 30})");
        world.WriteTable("DropGroup", R"({"id": 1, "goods": "11_1_5,12_1_5,13_1_5"})");
        world.WriteTable("Drop", R"({"id": 1})");
        // One enemy for group 1, so a single death ends a challenge. Group 99 has no row and is
        // used for the challenge to which nobody comes.
        world.WriteTable("EnemyConfig", R"({"id": 1, "Count": [1, 1]})");
        world.WriteTable("LevelDifficulty", "");
        PackageMgr::Instance().SetPurse({.gold = 1000});
        UI::Init();
        UI::Open(UI::MAIN);
        hero->SetEnableInput(true); // who is held uses nothing
    }

    // Makes a new property from the row, so prices and chances start afresh, and enters a first
    // room with it. The caller has to keep the returned room alive, since curRoom does not own it.
    template <class T> platform::Own<T> Enter(RoomEventType type, EventRoomCo row) {
        row.type = static_cast<int>(type);
        property = std::make_shared<EventRoomProperty>(std::make_shared<EventRoomCo>(row));
        return Next<T>();
    }
    // Another room of the same kind.
    template <class T> platform::Own<T> Next() {
        // Needs property, so Enter() comes first. Rooms made here share that one object, and with
        // it the raised price and the lowered chance, while triggerCount belongs to the room.
        auto room = platform::Make<T>();
        room->EventType = static_cast<RoomEventType>(property->data->type);
        room->Property = property;
        room->SetGameObject(platform::SceneObject::Create("room"));
        room->Generate();
        RoomManager::Instance().curRoom = room.get();
        room->Enter();
        return room;
    }
    static int Gold() { return PackageMgr::Instance().gold; }
    static bool Offered() { return UI::Panel<UIMain>()->HaveHandleAction(); }

    std::shared_ptr<EventRoomProperty> property;
};

TEST_F(EventRoomTest, ChancesAreSoldDearerEachTimeAndInAllRoomsOfTheKind) {
    // An upgrade costs 60, then 60 + 30 = 90 in the next room, then 120, which 119 doesn't pay.
    // The chance falls from 100 by 100 but stops at 1.
    EventRoomCo row{.triggerGold = 60,
                    .triggerCount = 2,
                    .goldPlus = 30,
                    .esMaxPlusPct = 100,
                    .esMaxMinusPct = 100,
                    .monsterGroupIds = {}};
    auto room = Enter<ShieldRoom>(RoomEventType::Shield, row);
    room->ShieldUpgrade();
    EXPECT_EQ(Gold(), 940);
    EXPECT_THAT(Items(), ElementsAre(3007));
    EXPECT_EQ(property->esMaxPlusPct, 1) << "there is always a chance";

    auto next = Next<ShieldRoom>();
    EXPECT_EQ(next->triggerCount, 0);
    next->ShieldUpgrade();
    EXPECT_EQ(Gold(), 850);

    PackageMgr::Instance().SetPurse({.gold = 119});
    next->ShieldUpgrade();
    EXPECT_EQ(Gold(), 119) << "too little";
    EXPECT_EQ(next->triggerCount, 1);
}

TEST_F(EventRoomTest, BadFoodHurts) {
    // Price and purse are both 1000, so the purchase must go through on equality. Nothing in the
    // row makes the food good, and recoverHp is then taken away: 100 - 7 = 93.
    auto room = Enter<FoodRoom>(RoomEventType::Food,
                                {.triggerGold = 1000, .triggerCount = 1, .recoverHp = 7, .monsterGroupIds = {}});
    room->FoodBuy();
    EXPECT_EQ(Gold(), 0) << "just enough";
    EXPECT_EQ(Stats().hp, 93);
    EXPECT_THAT(Items(), IsEmpty());
}

TEST_F(EventRoomTest, NobodyEatsHisLastPointOfLife) {
    auto room = Enter<FoodRoom>(RoomEventType::Food, {.triggerGold = 10, .recoverHp = 2, .monsterGroupIds = {}});
    // A meal costs 2 hp but stops at 1: 4 gives 2, 2 gives 1 and 1 stays 1. The shield must not
    // soak it up, so es is expected unchanged.
    for (int shield : {0, 5})
        for (auto [before, after] : {std::pair(4, 2), {2, 1}, {1, 1}}) {
            Stats().hp = before;
            Stats().es = shield;
            room->FoodBuy();
            EXPECT_EQ(Stats().hp, after);
            EXPECT_EQ(Stats().es, shield);
        }
    Stats().hp = 3;
    // No frame runs between the two, so a limit worked out for each meal alone against the old hp
    // would let 3 fall to -1.
    room->FoodBuy(); // twice in a frame
    room->FoodBuy();
    world.Frame();
    EXPECT_EQ(Stats().hp, 1);
    EXPECT_TRUE(hero->IsAlive());
}

TEST_F(EventRoomTest, WhoeverTakesGoldShowsThePriceAtTheKey) {
    world.Write("Assets/Res/Prefabs/UI/UIHUDTip.prefab", R"({"UIHUDTip": {}, "children": [{"name": "Tip"}]})");
    auto collider = hero->gameObject()->AddComponent<platform::SphereCollider>();
    auto key = [&](EventRoom& room, const char* zone) {
        auto place = room.ElementGo->transform()->Find(zone)->gameObject();
        place->GetComponent<EngineNative::TriggerWrapper>()->OnTriggerEnter(collider);
        return UI::Panel<UIMain>()->handleName->text;
    };
    // One row serves all four kinds. Enter() copies it into a new property, so each room starts at
    // 60 again although the food was already sold once.
    EventRoomCo row{.triggerGold = 60, .triggerCount = 3, .goldPlus = 30, .dropId = 1, .monsterGroupIds = {1}};
    {
        auto food = Enter<FoodRoom>(RoomEventType::Food, row);
        EXPECT_EQ(key(*food, "colliders/collider1"), "用餐 $60");
        EXPECT_FALSE(UI::Panel<UIHUDTip>()->hudTipQueue.empty()) << "he isn't warned";
        UI::Panel<UIMain>()->DoHandleAction();
        EXPECT_EQ(UI::Panel<UIMain>()->handleName->text, "用餐 $90");
        food->Exit();
    }
    auto shield = Enter<ShieldRoom>(RoomEventType::Shield, row);
    EXPECT_EQ(key(*shield, "colliders/collider1"), "强化护盾 $60");
    shield->Exit();
    auto gamble = Enter<GambleRoom>(RoomEventType::Gamble, row);
    EXPECT_EQ(key(*gamble, "colliders/collider1"), "抽奖 $60");
    gamble->Exit();
    auto challenge = Enter<ChallengeRoom>(RoomEventType::Challenge, row);
    EXPECT_EQ(key(*challenge, "orobot"), "接受挑战 $60");
    challenge->Exit();
    EXPECT_FALSE(Offered());
}

TEST_F(EventRoomTest, TheLastPressOfAGambleOnlyShutsTheMachine) {
    auto room = Enter<GambleRoom>(RoomEventType::Gamble,
                                  {.triggerGold = 100, .triggerCount = 3, .dropId = 1, .monsterGroupIds = {}});
    // Two presses pay 100 each, 1000 - 200 = 800; the third reaches triggerCount and disables the
    // zone without taking gold.
    for (int press = 0; press < 3; ++press) room->Gamble();
    EXPECT_EQ(Gold(), 800);
    EXPECT_FALSE(room->triggerWrapper->Enabled());
}

TEST_F(EventRoomTest, OneOfThreeChestsCanBeHad) {
    auto room = Enter<CrateSelectRoom>(RoomEventType::CrateSelect, {.dropId = 1, .monsterGroupIds = {}});
    EXPECT_THAT(Items(), IsEmpty()) << "nobody takes them by walking near";
    // Nobody stands at a crate yet, so this must choose nothing; otherwise the offer below would
    // be missing or the pack would end up with two things.
    room->Select();
    auto collider = hero->gameObject()->AddComponent<platform::SphereCollider>();
    auto zone = [&](const char* path) {
        return room->ElementGo->transform()->Find(path)->gameObject()->GetComponent<EngineNative::TriggerWrapper>();
    };
    zone("Crate_1")->OnTriggerEnter(collider);
    zone("Crate_2")->OnTriggerEnter(collider);
    zone("Crate_1")->OnTriggerExit(collider); // he stands at the second one only
    ASSERT_TRUE(Offered());
    UI::Panel<UIMain>()->DoHandleAction();
    EXPECT_FALSE(Offered());
    for (auto* crate : {"Crate_1", "Crate_3"})
        for (auto* prize : room->ElementGo->transform()->Find(crate)->Children())
            EXPECT_FALSE(prize->gameObject()->activeSelf()) << crate;
    auto& pack = PackageMgr::Instance().playerPackageItems;
    EXPECT_EQ(std::ranges::count_if(pack, [](auto& item) { return item != nullptr; }), 1);
}

TEST_F(EventRoomTest, AChosenPrizeWaitsForRoom) {
    auto room = Enter<CrateSelectRoom>(RoomEventType::CrateSelect, {.dropId = 1, .monsterGroupIds = {}});
    auto& cells = PackageMgr::Instance().playerPackageItems;
    for (auto& cell : cells) cell = std::make_shared<ItemVo>();
    auto collider = hero->gameObject()->AddComponent<platform::SphereCollider>();
    auto zone = room->ElementGo->transform()->Find("Crate_1")->gameObject();
    zone->GetComponent<EngineNative::TriggerWrapper>()->OnTriggerEnter(collider);
    // With no cell free the prize can't go into the pack, so it becomes a visible drop of
    // DropManager's and is picked up like others once a cell is free and he stands there.
    room->Select();
    auto& there = DropManager::Instance().dropObjects;
    ASSERT_EQ(there.size(), 1u);
    EXPECT_TRUE(there[0]->gameObject() && there[0]->gameObject()->activeInHierarchy());
    cells[5] = nullptr;
    hero->transform()->SetPosition(there[0]->transform()->position());
    world.Frames(100);
    EXPECT_TRUE(cells[5]);
}

// Three deaths must not count: one before he has paid, one after that but before the enemies have
// come, and the second of the two at the end. Only then does triggerCount stop at 1.
TEST_F(EventRoomTest, AChallengeEndsOnlyWithWhatWasPaidFor) {
    auto room =
        Enter<ChallengeRoom>(RoomEventType::Challenge, {.triggerGold = 50, .triggerCount = 1, .monsterGroupIds = {1}});
    room->OnEnemyDie(); // a stray one
    room->Challenge();
    EXPECT_EQ(Gold(), 950);
    room->OnEnemyDie();
    EXPECT_EQ(room->triggerCount, 0);
    world.Frames(230); // 4.6 s: they have come
    room->OnEnemyDie();
    room->OnEnemyDie(); // two fell at once
    EXPECT_EQ(room->triggerCount, 1);
    EXPECT_FALSE(room->ElementGo->transform()->Find("orobot")->gameObject()->activeSelf()) << "no further challenge";
    Util::TimerManager::Instance().Update(1, 1);
    EXPECT_EQ(Crates(*room), 1);
}

TEST_F(EventRoomTest, AChallengeToWhichNobodyComesOpensTheDoors) {
    auto door = platform::SceneObject::Create("door")->AddComponent<platform::BoxCollider>();
    RoomManager::Instance().doors = {door->gameObject()};
    // Paying shuts the doors in both cases. After 4.6 s group 1 has a living enemy and keeps them
    // shut; group 99 has none, and he would be locked in if they didn't open.
    for (int group : {1, 99}) {
        auto room = Enter<ChallengeRoom>(RoomEventType::Challenge, {.triggerGold = 50, .monsterGroupIds = {group}});
        room->Challenge();
        EXPECT_TRUE(door->Enabled());
        world.Frames(230);
        EXPECT_EQ(door->Enabled(), group == 1);
    }
}

TEST_F(EventRoomTest, WhatARoomOffersEndsWithIt) {
    Stats().ep = 10;
    auto room =
        Enter<WaterCoolerRoom>(RoomEventType::WaterCooler, {.triggerCount = 1, .recoverEp = 50, .monsterGroupIds = {}});
    // The cooler goes by distance and not by a trigger zone, so he is put 1 away from it and a
    // frame is run.
    hero->transform()->SetPosition(room->waterCooler->transform()->position() + platform::Vector3(1, 0, 0));
    world.Frame();
    EXPECT_TRUE(Offered());
    room->Exit();
    EXPECT_FALSE(Offered());
    // He left without drinking, so the offer is made again. The drink then gives 10 + 50 = 60 and
    // uses up the only turn.
    room->Enter();
    world.Frame();
    ASSERT_TRUE(Offered());
    UI::Panel<UIMain>()->DoHandleAction();
    EXPECT_EQ(Stats().ep, 60);
    world.Frames(2);
    EXPECT_FALSE(Offered()) << "one drink each";
}

TEST_F(EventRoomTest, ShopTablesSellOnce) {
    auto shop = Enter<EventRoom>(RoomEventType::WaterCooler, {});
    auto table = shop->gameObject()->AddComponent<ShopTable>();
    table->InitItem(DataLoader::Instance().GetItem(13));
    // Item 13 has no prefab, which is logged, yet the table still sells it.
    EXPECT_TRUE(log.HasError("Item 13 未配置prefab"));
    PackageMgr::Instance().SetPurse({.gold = 29});
    table->BuyItem();
    EXPECT_EQ(Gold(), 29);
    PackageMgr::Instance().SetPurse({.gold = 70});
    auto& cells = PackageMgr::Instance().playerPackageItems;
    cells.fill(std::make_shared<ItemVo>());
    table->BuyItem();
    EXPECT_EQ(Gold(), 70) << "there is no room for it";
    cells.fill(nullptr);
    table->BuyItem();
    // The second purchase finds the table sold out: 70 - 30 = 40, not 10.
    table->BuyItem();
    EXPECT_EQ(Gold(), 40);

    auto sale = std::make_shared<AffixConfig>();
    // The affix takes 50 percent off, 30 becoming 15, so 40 - 15 = 25. InitItem() has to put the
    // item up again first, as the table has already sold it.
    sale->features.push_back({AffixFeatureType::ShopPrice, {"-50"}});
    SceneMain::Instance().Dungeon = platform::Make<Dungeon>();
    SceneMain::Instance().Dungeon->affixConfigs.push_back(sale);
    table->InitItem(DataLoader::Instance().GetItem(13));
    table->BuyItem();
    EXPECT_EQ(Gold(), 25) << "for half of its price";
}

} // namespace
} // namespace Tessar
