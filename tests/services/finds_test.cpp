// What is found or bought in a run, on its way to the player's account.

#include "app/data/data_loader.h"
#include "dungeon/drop_manager.h"
#include "dungeon/event_room.h"
#include "net/proto/enum_names.h"
#include "services/award_helper.h"
#include "services/game_ctrl.h"
#include "services/item_helper.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/login_ctrl.h"
#include "services/pack_ctrl.h"
#include "services/package_mgr.h"
#include "services/player_vo.h"
#include "tests/support/at_the_server.h"
#include "tests/support/message.h"
#include "ui/ui.h"
#include "ui/ui_main.h"

namespace Tessar {
namespace {

struct FindsTest : AtTheServer {
    static constexpr int Key = 5001;

    static std::shared_ptr<ItemVo> Item(int id) {
        auto item = std::make_shared<ItemVo>();
        item->Init(DataLoader::Instance().GetItem(id));
        return item;
    }
    // The server stores the items first, and the client's copies take over their oid and cell, so
    // both sides agree on what lies where. The count is used up by reference, so the first player
    // visited gets them all.
    void FillPack(int count) { // here and there
        std::vector<std::unique_ptr<Proto::ItemPoT>> items;
        server.ForEachPlayer([&](Server::Player& player) {
            while (count-- > 0) items.push_back(std::make_unique<Proto::ItemPoT>(*player.Store(player.Make(Key, 1))));
        });
        for (auto& stored : items) {
            auto item = Item(Key);
            item->oid = stored->oid;
            item->cellId = stored->cellId;
            pack.playerPackageItems[static_cast<size_t>(item->cellId)] = item;
        }
    }
    auto Filled() const { return PackageMgr::CellLimit - std::ranges::count(pack.playerPackageItems, nullptr); }
    // An item that is flying to the hero still counts, since it can come back to the ground if the
    // pack has no room.
    static size_t OnTheGround() {
        auto& drops = DropManager::Instance();
        return drops.dropObjects.size() + drops._pickingUpObjs.size();
    }

    PackageMgr& pack = PackageMgr::Instance();
};

TEST_F(FindsTest, WhatDoesntFitStaysOnTheGround) {
    FillPack(PackageMgr::CellLimit - 1);
    auto& drops = DropManager::Instance();
    auto place = hero->transform()->position();
    for (int i = 0; i < 3; ++i) drops.AddDropObject(drops.DropItemCo(Item(Key), place, false)); // taken in one frame
    Wait([&] { return Filled() == PackageMgr::CellLimit; });
    // The one free cell is taken by now. The extra time would bring to light a second key that was
    // wrongly picked up as well.
    Seconds(0.5f);
    EXPECT_EQ(OnTheGround(), 2u);

    ItemHelper::GetItem(Item(Key)); // he has bought it
    Wait([&] { return ItemHelper::underWay.empty(); });
    EXPECT_EQ(OnTheGround(), 3u);

    // Room is made on both sides, since the server keeps a pack of its own and would find it full
    // otherwise. One of the three keys then goes into the free cell, which leaves two.
    int oid = pack.playerPackageItems[0]->oid;
    server.ForEachPlayer([=](Server::Player& player) { Server::Player::Take(player.Pack(), oid); });
    pack.RemovePackageItemByOid(oid);
    Wait([&] { return Filled() == PackageMgr::CellLimit; });
    EXPECT_EQ(OnTheGround(), 2u) << "now it fits";
}

TEST_F(FindsTest, ThePackKeyKnowsOfAWeaponThatGoesStraightIntoTheHand) {
    constexpr int Rifle = 41011, Spare = PackageMgr::CellLimit - 1;
    // The hand is emptied for the client and for the server, so that the rifle goes there and not
    // into the pack.
    hero->WeaponCtrl->InitialWeapon({});
    server.ForEachPlayer([](Server::Player& player) { player.Info().weapons.clear(); });
    FillPack(Spare - 1);
    // This changes the kind in the client's pack alone; under the same oids the server still
    // stores keys.
    for (int cell = 0; cell < PackageMgr::CellLimit; ++cell) // what it can be upgraded with
        if (auto& item = pack.playerPackageItems[static_cast<size_t>(cell)]) item->Init(Item(Rifle)->config);
    auto main = UI::Panel<UIMain>();
    PackCtrl::Instance().SyncCheckRedPoint();
    ASSERT_FALSE(main->packRedPoint->activeSelf());

    ItemHelper::GetItem(Item(Key)); // two cells are free, and both may be needed
    ItemHelper::GetItem(Item(Rifle));
    Wait([&] { return ItemHelper::underWay.empty(); });
    ASSERT_TRUE(hero->WeaponCtrl->GetCurWeapon());
    EXPECT_TRUE(main->packRedPoint->activeSelf());
    EXPECT_FALSE(main->packFullObj->activeSelf()) << "one cell stayed free";
}

TEST_F(FindsTest, WhatIsPaidStaysPaid) {
    auto& packCtrl = PackCtrl::Instance();
    server.ForEachPlayer([](Server::Player& player) { player.Info().gold = 100; });
    // The order is the point here. The server adds 5 to 100 and answers 105, but by then he has
    // paid 60, so showing that answer as it is would make the gold jump up. The highest amount
    // seen while waiting must be the final 100 + 5 - 60 = 45.
    packCtrl.TosGetGold(5); // its answer is from before he pays
    pack.SetPurse({.gold = 100});
    EXPECT_TRUE(EventRoom::Pay(60));
    int most = 0;
    Wait([&] {
        most = std::max(most, pack.gold);
        return ItemHelper::goldUnderWay.empty();
    });
    EXPECT_EQ(most, 45);
    EXPECT_EQ(pack.gold, 45);
}

TEST_F(FindsTest, WhatTheServerGivesHealsWhoIsToBeHealed) {
    using Proto::PlayerAttrEnumPo;
    auto& stats = Stats();
    // The pointers lead into the hero's live stats. A push carries the gain and not the new total,
    // so 1 and a push of 2 make 3.
    for (auto [attr, value] : {std::pair(PlayerAttrEnumPo::Hp, &stats.hp),
                               {PlayerAttrEnumPo::Es, &stats.es},
                               {PlayerAttrEnumPo::Ep, &stats.ep}}) {
        *value = 1;
        Proto::UpdatePlayerAttrTocT push;
        push.attrs.push_back(std::make_unique<Proto::PlayerAttrPoT>());
        push.attrs[0]->attr = attr;
        push.attrs[0]->values = {2};
        GameCtrl::Instance().TocUpdatePlayerAttr(Message<Proto::UpdatePlayerAttrToc>(push));
        EXPECT_EQ(*value, 3) << Proto::NameOf(attr);
    }
}

TEST_F(FindsTest, EachMedalIsWonUnderItsName) {
    CommonAwardVo award;
    award.tzCoin = 3;
    award.yzCoin = 4;
    std::map<std::string, int> won, listed;
    // Two separate ways lead from an award to named items, one by finished items and one by ids
    // and counts, and they have to agree.
    for (auto& item : AwardHelper::AwardToItems(award)) won[item->config->name] = item->itemNum;
    for (auto& item : AwardHelper::ToFullList(award))
        listed[DataLoader::Instance().GetItem(item.itemId)->name] = item.itemNum;
    EXPECT_EQ(won, (std::map<std::string, int>{{"挑战勋章", 3}, {"勇者勋章", 4}}));
    EXPECT_EQ(listed, won);
}

TEST_F(FindsTest, LimitsAreRaisedForGood) {
    // This login brings a new hero, so the pointer of the fixture is fetched again before anything
    // is measured on him.
    Login::LoginCtrl::Instance().TocGameLogin(login);
    Wait([] { return GameContext::hero && GameContext::hero->propertyMgr; });
    hero = GameContext::hero;
    int hp = hero->HpMax(), es = hero->EsMax();
    for (int id : {ItemHelper::MoreHp, ItemHelper::MoreShield, ItemHelper::MoreShield}) ItemHelper::GetItem(Item(id));
    Wait([&] { return ItemHelper::underWay.empty(); });
    EXPECT_EQ(hero->HpMax(), hp + 1);
    EXPECT_EQ(hero->EsMax(), es + 2);

    LogIn();
    Login::LoginCtrl::Instance().TocGameLogin(login);
    EXPECT_EQ(GameContext::playerData->hp, hp + 1);
    // This builds the properties anew from the unit's data, and the raised limits have to be
    // applied on top once more.
    hero->propertyMgr->InitByUnitId(1); // as for the next day's hero
    EXPECT_EQ(hero->HpMax(), hp + 1);
    EXPECT_EQ(hero->EsMax(), es + 2);

    // Far more than can take effect: the limit stops at twice the value measured before the first
    // raise. The shield has its own count, so it can still be raised.
    server.ForEachPlayer([](Server::Player& player) { player.UseDrug(ItemHelper::MoreHp, 1000); });
    LogIn();
    Login::LoginCtrl::Instance().TocGameLogin(login);
    EXPECT_EQ(GameContext::playerData->hp, 2 * hp);
    EXPECT_FALSE(ItemHelper::CanRaiseLimit(ItemHelper::MoreHp)) << "nobody sells him more";
    EXPECT_TRUE(ItemHelper::CanRaiseLimit(ItemHelper::MoreShield));
}

} // namespace
} // namespace Tessar
