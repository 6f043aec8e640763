/*
 * Plays requests against the rules for one player and compares the answers, his stored state and
 * the messages pushed to him with fixed expectations. The fixture builds a fresh player for each
 * case; a case fills a request, hands it to Answer and reads the reply, while Put, Take and direct
 * writes to the purse set the scene without a request. Time is moved with SetTime, in
 * milliseconds. Within a case the steps build on one another, since pack, purse, counters and
 * clock carry over, so reordering them changes what later lines expect.
 */
#include "server/gifts.h"
#include "tests/server/server_test.h"

namespace Tessar::Server {
namespace {

using namespace Proto;
using testing::ElementsAre;
using testing::IsEmpty;

// Both are milliseconds in 64 bits. One Day is 86'400'000 and would fit an int, but Noon doesn't,
// nor does 365 * Day, which a case below adds to it.
constexpr int64_t Noon = 1'600'000'000'000, Day = 24 * 60 * 60 * 1000;

// The base class supplies the tables and is built first, so the player can be made from them here.
// The helpers that aren't static act on this one player; cases that need changed tables or a
// novice make their own Player and fill the requests by hand.
struct RulesTest : ServerTest {
    Player player{tables, 1, false, Noon};
    // Must stay below player, because members are initialized in the order of their declaration.
    // It is the weapon in carried cell 0 at the start.
    int gun = player.Carried()[0]->oid;

    // Goes round the requests, so nothing is answered and a gun lands in the pack instead of a
    // free carried cell, unlike with Get. What Store returns is dereferenced at once, so there
    // must be room for the item.
    int Put(int itemId, int count = 1) { return player.Store(player.Make(itemId, count))->oid; }
    // Ends because keys don't stack: each takes a cell of its own until FreeCell turns negative. A
    // full pack holds 100 items, as the mail case below shows when it takes one out and counts 99.
    void FillPack() {
        while (player.FreeCell() >= 0) Put(Key);
    }
    // A push is kept as the number of its table type and a function that writes the message. This
    // writes it into a buffer and unpacks it again, so a case reads what would go over the wire.
    // The result is null if nothing of that kind was pushed.
    template <class Toc> const Toc* Pushed() { // the last one of that kind
        // There is one such object for each Toc type, so the pointer outlives the call, but the
        // next call for the same type overwrites what it points to.
        static Toc toc;
        for (auto& [type, write] : player.pushes) {
            if (type != NumberOf<typename Toc::TableType>) continue;
            flatbuffers::FlatBufferBuilder builder;
            write(builder);
            flatbuffers::GetRoot<typename Toc::TableType>(builder.GetBufferPointer())->UnPackTo(&toc);
            return &toc;
        }
        return nullptr;
    }
    // Puts a new city in place of the old one, so areas uploaded before are gone. It is static
    // because some cases pass a player of their own.
    static void WinFirstCity(Player& player) { // which opens the trials
        player.Game().city = std::make_unique<CityPoT>();
        player.Game().city->maxCompleteStep = 1;
    }
    // Asks as the client does when something is picked up: only the item id and the count are
    // sent, and the server picks the oid, the place and the cell.
    GetItemTocT Get(int itemId, int count = 1) {
        GetItemTosT tos;
        tos.item = std::make_unique<ItemPoT>();
        tos.item->itemId = itemId;
        tos.item->itemNum = count;
        return Answer(player, tos);
    }
    // The client names the source as well as the target, and the server compares the source with
    // where the weapon really lies. A target cell of -1 leaves the choice to the server.
    MoveWeaponTocT Move(int oid, WeaponPosTypePo from, int fromCell, WeaponPosTypePo to, int toCell) {
        MoveWeaponTosT tos;
        tos.weapon = std::make_unique<WeaponMovePoT>();
        tos.weapon->oid = oid;
        tos.weapon->srcType = from;
        tos.weapon->srcCellId = fromCell;
        tos.weapon->targetType = to;
        tos.weapon->targetCellId = toCell;
        return Answer(player, tos);
    }
};

constexpr auto Equip = WeaponPosTypePo::Equip, Pack = WeaponPosTypePo::Pack;

// A part with experience can't be rebuilt from its id and count, so it has to survive the way
// through the mailbox whole. The pack is kept full until the mail has been refused once.
TEST_F(RulesTest, GrownPartsComeBackByMailAsTheyWere) {
    int weapon = Put(Gun);
    auto part = player.Make(Part, 1);
    part->part->exp = 7;
    player.FindWeapon(weapon)->weapon->parts.push_back(std::move(part));
    FillPack();
    auto gone = Player::Take(player.Pack(), weapon);
    // Taking the weapon out freed one cell. This key fills it again, so that SaveParts finds no
    // room and has to send the part by mail.
    Put(Key);
    player.SaveParts(*gone);
    GetMailAttachmentsTosT take;
    take.mailId = player.state.mails.at(0)->mailId;
    EXPECT_EQ(Answer(player, take).result, GetMailAttachmentsResultPo::PackNotEnoughSpace);
    // Frees exactly one cell, which is enough for the single part.
    player.Pack().pop_back();
    auto got = Answer(player, take);
    ASSERT_EQ(got.update->packItems.size(), 1u);
    EXPECT_EQ(got.update->packItems[0]->part->exp, 7);
    // The stored part has to go once it is handed over, or it would exist twice.
    EXPECT_TRUE(player.state.mailedParts.empty());
}

// Two limits are tried, one after the other: the length of a single value, here two million
// characters, and the number of different keys.
TEST_F(RulesTest, SettingsTooLongForALoginAreRefused) {
    UpdateSettingTosT setting;
    setting.pair = std::make_unique<KeyValuePairPoT>();
    setting.pair->key = "graphics";
    setting.pair->value = std::string(2'000'000, 'x');
    EXPECT_EQ(Answer(player, setting).result, UpdateSettingResultPo::NoData);
    setting.pair->value = "1";
    // The answers are ignored on purpose. What counts is that a thousand different keys leave
    // fewer than a hundred entries behind.
    for (int i = 0; i < 1000; ++i) {
        setting.pair->key = std::to_string(i);
        Answer(player, setting);
    }
    EXPECT_LT(player.Game().setting->valueList.size(), 100u);
}

// A weapon goes to a free carried cell first and to the pack after that, other goods go to the
// pack, and medicine works at once.
TEST_F(RulesTest, FoundItemsGoWhereTheyBelong) {
    // Cell 0 holds the weapon he started with, so three more fill the carried cells 1 to 3 and the
    // fourth find has to go to the pack.
    for (int cell : {1, 2, 3}) {
        auto weapon = Get(Gun);
        EXPECT_EQ(weapon.weaponPosType, Equip);
        EXPECT_EQ(weapon.item->cellId, cell);
        EXPECT_GT(weapon.item->oid, 0);
    }
    auto fourth = Get(Gun);
    EXPECT_EQ(fourth.weaponPosType, Pack);
    EXPECT_EQ(fourth.item->cellId, 0);

    // The answer shows the stack as it is afterwards: 1 + 1 = 2. Two more would make 4, but a
    // stack ends at 3, so they start a new one. With the gun in cell 0 that makes three items in
    // the pack.
    Get(Part);
    EXPECT_EQ(Get(Part).item->itemNum, 2) << "the whole stack";
    EXPECT_EQ(Get(Part, 2).item->itemNum, 2) << "doesn't fit onto it";
    EXPECT_EQ(player.Pack().size(), 3u);

    // Medicine is a success without an item: it takes no cell, and its effect comes as a separate
    // push.
    auto drug = Get(Medicine);
    EXPECT_EQ(drug.result, GetItemResultPo::Success);
    EXPECT_FALSE(drug.item);
    auto* effect = Pushed<UpdatePlayerAttrTocT>();
    ASSERT_EQ(effect->attrs.size(), 2u);
    EXPECT_EQ(effect->attrs[0]->attr, PlayerAttrEnumPo::Hp);
    EXPECT_THAT(effect->attrs[0]->values, ElementsAre(40));

    FillPack();
    EXPECT_EQ(Get(Key).result, GetItemResultPo::PackFull);
    // Gold is no item to be found this way. It has a request of its own, used below, where a
    // negative amount is a payment.
    EXPECT_EQ(Get(Gold).result, GetItemResultPo::Invalid);
    player.Info().gold = 100;
    GetGoldTosT paid; // to a trader
    paid.gold = -60;
    // 100 - 60 = 40. The same payment again would leave -20, so it is refused as a whole.
    EXPECT_EQ(Answer(player, paid).totalGold, 40);
    EXPECT_EQ(Answer(player, paid).result, GetGoldResultPo::Invalid);
    EXPECT_EQ(Get(999).result, GetItemResultPo::Invalid);
}

// Counts larger than the stack are cut down to what is there, both for discarding and for selling.
TEST_F(RulesTest, DiscardingAndSelling) {
    int stack = Put(Part, 3);
    DiscardItemTosT discard;
    discard.oid = stack;
    discard.num = 2;
    // 3 - 2 leaves 1. The second request asks for 2 again, takes the last one and leaves 0, not
    // -1. After that the oid names nothing.
    EXPECT_EQ(Answer(player, discard).leftNum, 1);
    EXPECT_EQ(Answer(player, discard).leftNum, 0);
    EXPECT_EQ(Answer(player, discard).result, DiscardItemResultPo::Invalid);

    auto weapon = player.Make(Gun, 1);
    weapon->weapon->parts.push_back(player.Make(Part, 1));
    SellItemTosT sell;
    // Store takes over the weapon, so the oid has to be read from what it returns and not from the
    // variable that was moved from.
    sell.itemOid = player.Store(std::move(weapon))->oid;
    sell.itemNum = 1;
    int gold = player.Info().gold;
    auto sold = Answer(player, sell);
    EXPECT_EQ(sold.sellGold, 25);
    EXPECT_EQ(sold.leftGold, gold + 25);
    // The mounted part isn't lost with the gun. It goes back to the pack, and the client learns
    // that from a push and not from the answer to the sale.
    ASSERT_EQ(Pushed<UpdatePackTocT>()->pack->items.size(), 1u) << "its part stays with the player";
    sell.itemOid = Put(Part, 3);
    sell.itemNum = 2;
    // A part brings 4 gold: 2 * 4 = 8 here, and 1 * 4 for the one that is left, though a thousand
    // are asked for.
    EXPECT_EQ(Answer(player, sell).sellGold, 8) << "two of three";
    sell.itemNum = 1000;
    EXPECT_EQ(Answer(player, sell).sellGold, 4) << "the last, and not a thousand";
    sell.itemNum = -1;
    EXPECT_EQ(Answer(player, sell).result, SellItemResultPo::NoItem);
}

// The pack starts with the second gun in cell 0 and a key in cell 1. The refused moves come first
// and must change nothing, because the swap after them relies on those cells.
TEST_F(RulesTest, WeaponsMoveAndSwap) {
    int second = Put(Gun);
    Put(Key);
    // Cell 3 is empty, so nothing would come back in exchange and carried cell 0 would be left
    // without a weapon.
    EXPECT_EQ(Move(gun, Equip, 0, Equip, 3).result, MoveWeaponResultPo::MainWeaponError);
    EXPECT_EQ(Move(gun, Equip, 0, Pack, 1).result, MoveWeaponResultPo::NotValidCell) << "a key lies there";
    // There are four carried cells, 0 to 3.
    EXPECT_EQ(Move(gun, Equip, 0, Equip, 7).result, MoveWeaponResultPo::NotValidCell);
    EXPECT_EQ(Move(gun, Equip, 0, Equip, 0).result, MoveWeaponResultPo::TargetIsSameCell);
    // The gun lies in carried cell 0 and not in 1. A source that doesn't match is refused even
    // though the oid is right.
    EXPECT_EQ(Move(gun, Equip, 1, Pack, 5).result, MoveWeaponResultPo::NotValidWeapon);

    // The target is taken, so the two weapons change places. The answer describes the second one's
    // way, too: the old gun goes from the hand to the pack cell that was just left.
    auto swap = Move(second, Pack, 0, Equip, 0);
    EXPECT_EQ(swap.result, MoveWeaponResultPo::Success);
    EXPECT_EQ(swap.replaceWeapon->oid, gun);
    EXPECT_EQ(swap.replaceWeapon->srcType, Equip);
    EXPECT_EQ(swap.replaceWeapon->targetType, Pack);
    EXPECT_EQ(Player::At(player.Carried(), 0)->oid, second);
    EXPECT_EQ(Player::At(player.Pack(), 0)->oid, gun);

    EXPECT_EQ(Answer(player, SwitchWeaponTosT{}).result, SwitchWeaponResultPo::NoSecondWeapon);
    // Carried cell 1 was empty, so no weapon is replaced. Only now is there a second weapon to
    // switch to; the switch exchanges cells 0 and 1 and reports both.
    EXPECT_FALSE(Move(gun, Pack, 0, Equip, 1).replaceWeapon);
    EXPECT_EQ(Answer(player, SwitchWeaponTosT{}).updateWeapons.size(), 2u);
    EXPECT_EQ(Player::At(player.Carried(), 0)->oid, gun);
    // Pack cell 0 has been free since the gun left it, while the key still lies in cell 1.
    EXPECT_EQ(Move(second, Equip, 1, Pack, -1).srcWeapon->targetCellId, 0) << "any free cell";
}

// Each refusal has to leave gold and weapons as they were, since the same four guns are used for
// the feeding that succeeds.
TEST_F(RulesTest, WeaponsGrowByWhatTheyAreFed) {
    std::vector<int> food{Put(Gun), Put(Gun), Put(Gun), Put(Gun)};
    WeaponComposeTosT tos;
    tos.srcOid = gun;
    EXPECT_EQ(Answer(player, tos).result, WeaponComposeResultPo::NoComposeWeapons);
    tos.composeOids = {food[0], food[0]};
    EXPECT_EQ(Answer(player, tos).result, WeaponComposeResultPo::ComposeMaterialsError) << "one weapon, named twice";
    tos.composeOids = {food[0], Put(PetGun)};
    EXPECT_EQ(Answer(player, tos).result, WeaponComposeResultPo::ComposeMaterialsError) << "only one of them has stars";
    // The pet weapon has done its part. It must go, because the pack is expected to be empty once
    // the food is eaten.
    Player::Take(player.Pack(), tos.composeOids[1]);
    tos.composeOids = food;
    // The four guns cost 28 gold in all, 7 each: 27 is one too few, and 30 leaves 2.
    player.Info().gold = 27;
    EXPECT_EQ(Answer(player, tos).result, WeaponComposeResultPo::GoldNotEnough);
    player.Info().gold = 30;
    // Each gun gives 60 points, and the two levels use up 200 of the 240. The item id changes to
    // that of the better weapon while the oid stays the same, so srcOid still finds it below.
    auto grown = Answer(player, tos); // 240 points: two levels and 40 to spare
    EXPECT_EQ(grown.weaponItem->itemId, BestGun);
    EXPECT_EQ(grown.weaponItem->weapon->composeExp, 40);
    EXPECT_EQ(grown.weaponItem->weapon->weaponHole, 3);
    EXPECT_EQ(grown.leftGold, 2);
    EXPECT_EQ(grown.deleteOids, food);
    EXPECT_THAT(player.Pack(), IsEmpty());
    tos.composeOids = {Put(Gun)};
    EXPECT_EQ(Answer(player, tos).result, WeaponComposeResultPo::WeaponFullLevel);
}

// Follows one part onto the gun, off it when another takes its place, and shows where the freed
// one ends up.
TEST_F(RulesTest, PartsAreMountedReplacedAndTakenOff) {
    int first = Put(Part, 2), other = Put(BetterPart);
    PartInlayTosT inlay;
    inlay.partOid = first;
    inlay.weaponOid = gun;
    inlay.targetCellId = 1;
    EXPECT_EQ(Answer(player, inlay).result, PartInlayResultPo::NotValidInlayCell) << "the gun has one slot";
    inlay.targetCellId = 0;
    // One part is split off the stack of two and keeps the oid that was asked for. The one left in
    // the pack is reported by a push, so updatePackItems stays empty.
    auto mounted = Answer(player, inlay);
    EXPECT_EQ(mounted.weapon->weapon->parts.at(0)->oid, first);
    EXPECT_EQ(mounted.weapon->weapon->parts[0]->itemNum, 1);
    EXPECT_EQ(Pushed<UpdatePackTocT>()->pack->items.at(0)->itemNum, 1) << "the rest of the stack";
    EXPECT_THAT(mounted.updatePackItems, IsEmpty());

    inlay.partOid = other;
    // Has to be read before the request, because the part leaves this cell when it is mounted.
    int freed = Player::Find(player.Pack(), other)->cellId;
    auto replaced = Answer(player, inlay);
    ASSERT_EQ(replaced.updatePackItems.size(), 1u);
    EXPECT_EQ(replaced.updatePackItems[0]->oid, first);
    // The part that comes off moves into the cell that the new one left, so a replacement works in
    // a full pack as well. It doesn't join the single part left from the stack.
    EXPECT_EQ(replaced.updatePackItems[0]->cellId, freed);

    PartUnloadTosT unload;
    unload.weaponOid = gun;
    unload.partOid = first;
    EXPECT_EQ(Answer(player, unload).result, PartUnloadResultPo::NoPart);
    unload.partOid = other;
    FillPack();
    EXPECT_EQ(Answer(player, unload).result, PartUnloadResultPo::PackFull);
    // The part that was replaced lay in the cell called freed. With it gone, that is the one free
    // cell, so the other part must land there.
    Player::Take(player.Pack(), first);
    EXPECT_EQ(Answer(player, unload).partInPack->cellId, freed);
}

// The better gun has more than one slot, so the refusal in cell 1 comes from the type and not from
// the cell. Putting the part into cell 0 is allowed, because the one of its type there comes off.
TEST_F(RulesTest, AWeaponTakesOnePartOfEachType) {
    PartInlayTosT inlay;
    inlay.weaponOid = Put(BestGun);
    inlay.partOid = Put(Part);
    EXPECT_EQ(Answer(player, inlay).result, PartInlayResultPo::Success);
    inlay.partOid = Put(Part);
    inlay.targetCellId = 1;
    EXPECT_EQ(Answer(player, inlay).result, PartInlayResultPo::HaveSameTypePart);
    inlay.targetCellId = 0; // in its place
    EXPECT_EQ(Answer(player, inlay).result, PartInlayResultPo::Success);
}

// The same part is refused by the pet weapon and accepted by the gun. It has to stay in the pack
// after the refusal for the second request to find it.
TEST_F(RulesTest, APetHasNoPetToGuardIt) {
    PartInlayTosT inlay;
    inlay.partOid = Put(GuardPart);
    inlay.weaponOid = Put(PetGun);
    EXPECT_EQ(Answer(player, inlay).result, PartInlayResultPo::NotValidPart);
    inlay.weaponOid = gun;
    EXPECT_EQ(Answer(player, inlay).result, PartInlayResultPo::Success);
}

// A part can't be fed to itself. A whole stack counts as food with all its pieces, and the part
// keeps its oid when its item id changes.
TEST_F(RulesTest, PartsGrowToo) {
    int part = Put(Part);
    Player::Find(player.Pack(), part)->part->exp = 1; // so it doesn't stack
    int food = Put(Part, 2);
    PartUpgradeTosT tos;
    tos.partOid = part;
    tos.materialPartOids = {part};
    EXPECT_EQ(Answer(player, tos).result, PartUpgradeResultPo::MaterialPartInvalid);
    tos.materialPartOids = {food};
    int gold = player.Info().gold;
    auto grown = Answer(player, tos);
    EXPECT_EQ(grown.upgradePart->itemId, BetterPart);
    // The one point it had before is left over, so the two parts paid for the level exactly. They
    // cost 4 gold.
    EXPECT_EQ(grown.upgradePart->part->exp, 1);
    EXPECT_EQ(grown.gold, gold - 4);
    tos.materialPartOids = {Put(Part)};
    EXPECT_EQ(Answer(player, tos).result, PartUpgradeResultPo::AlreadyFullLevel);
}

TEST_F(RulesTest, ArrangingNamesEveryItemOnce) {
    for (int id : {Key, Part, Gun, BestGun}) Put(id);
    // Moves the key from the first cell to the last of the hundred, so the pack has gaps at the
    // front and a far item. Arranging must close them and number the cells from 0 again.
    Player::At(player.Pack(), 0)->cellId = 99;
    auto arranged = Answer(player, ArrangePackTosT{});
    ASSERT_EQ(arranged.packCells.size(), 4u);
    std::vector<int> ids;
    for (int cell = 0; cell < 4; ++cell) ids.push_back(Player::At(player.Pack(), cell)->itemId);
    // Weapons come first and the better one before the plain one, then the part, then the key: the
    // reverse of the order in which they were put in.
    EXPECT_THAT(ids, ElementsAre(BestGun, Gun, Part, Key));
}

// The player was made at Noon, so the award is due 24 hours later. Two hours before that,
// 7'200'000 ms are left; at the exact moment it is paid out, and once only.
TEST_F(RulesTest, TheSecondDayBringsAnAward) {
    player.SetTime(Noon + Day - 7'200'000);
    auto early = Answer(player, GetDay2AwardTosT{});
    EXPECT_EQ(early.result, GetDay2AwardResultPo::NotReachTime);
    EXPECT_EQ(early.leftTime, 7'200'000);
    player.SetTime(Noon + Day);
    EXPECT_EQ(Answer(player, GetDay2AwardTosT{}).item->itemId, BetterPart);
    EXPECT_EQ(Answer(player, GetDay2AwardTosT{}).result, GetDay2AwardResultPo::AlreadyGet);
}

// Walks through the tabs and then buys from them with a purse chosen so that each refusal has its
// own reason.
TEST_F(RulesTest, TheShopSellsForWhatThingsCost) {
    std::map<ShopTabTypePo, std::vector<int>> goods;
    for (auto tab : EnumValuesShopTabTypePo()) {
        ShopDataTosT tos;
        tos.tabType = tab;
        auto data = Answer(player, tos).tabData;
        // Tabs without goods must answer with tab data as well, since it is read without a check.
        for (auto& offer : data->items) goods[tab].push_back(offer->item->itemId);
    }
    EXPECT_THAT(goods[ShopTabTypePo::Part], ElementsAre(Part));
    EXPECT_THAT(goods[ShopTabTypePo::Weapon], ElementsAre(Gun));
    EXPECT_THAT(goods[ShopTabTypePo::Pet], ElementsAre(PetGun));
    EXPECT_THAT(goods[ShopTabTypePo::Gift], ElementsAre(Box));
    ShopDataTosT unknown;
    unknown.tabType = static_cast<ShopTabTypePo>(9);
    EXPECT_EQ(Answer(player, unknown).result, ShopDataResultPo::UnknownTab);

    ShopBuyTosT buy;
    buy.tabType = ShopTabTypePo::Part;
    buy.itemId = Part;
    // The item and the cell have to match. The only part on offer lies in cell 0.
    buy.cellId = 1;
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::ItemNotFound);
    buy.cellId = 0;
    // A part costs 100, so 250 gold pays for two and leaves 50, too little for the third.
    player.Info().gold = 250;
    player.Info().diamond = 15;
    auto bought = Answer(player, buy);
    EXPECT_EQ(bought.update->gold, 150);
    EXPECT_EQ(bought.update->diamond, 15) << "all totals, or the client takes them for 0";
    EXPECT_EQ(bought.update->packItems.at(0)->itemId, Part);
    EXPECT_EQ(bought.buyItem->lastBuyTime, Noon);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::ItemBuyCooling);
    // The pause after a purchase is over once a full minute has passed.
    player.SetTime(Noon + 60'000);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::Success);
    player.SetTime(Noon + 120'000);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::GoldNotEnough);

    buy.tabType = ShopTabTypePo::Gift;
    buy.itemId = Box;
    auto box = Answer(player, buy); // gold, a part and a key
    EXPECT_EQ(box.awardItem->gold, 1);
    // The 50 gold that are left and 1 from the box. The part and the key are the two items in the
    // update.
    EXPECT_EQ(box.update->gold, 51);
    EXPECT_EQ(box.update->packItems.size(), 2u);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::DiamondNotEnough);
    player.Info().diamond = 10;
    FillPack();
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::PackFull);
    // The box can't be delivered, so it must not be paid for.
    EXPECT_EQ(player.Info().diamond, 10);

    buy.tabType = ShopTabTypePo::Charge;
    buy.itemId = 60;
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::CashNotEnable);
    // New offers cost 100 gold, as a later case shows, and he has 51.
    EXPECT_EQ(Answer(player, ShopRefreshTosT{}).result, ShopRefreshResultPo::GoldNotEnough);
}

// New offers must not be a way round the pause after a purchase. The time of the last purchase has
// to outlive them.
TEST_F(RulesTest, NewOffersInTheShopEndNoPause) {
    ShopBuyTosT buy;
    buy.tabType = ShopTabTypePo::Part;
    buy.itemId = Part;
    player.Info().gold = 10'000;
    ASSERT_EQ(Answer(player, buy).result, ShopBuyResultPo::Success);
    // Looks at the tab no time, once and twice after the refresh, so the pause has to hold whether
    // or not the client fetched the offers in between.
    for (int looks : {0, 1, 2}) {
        EXPECT_EQ(Answer(player, ShopRefreshTosT{}).result, ShopRefreshResultPo::Success);
        for (; looks > 0; --looks) {
            ShopDataTosT look;
            look.tabType = ShopTabTypePo::Part;
            EXPECT_EQ(Answer(player, look).tabData->items.at(0)->lastBuyTime, Noon);
        }
    }
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::ItemBuyCooling);
    player.SetTime(Noon + 60'000);
    EXPECT_EQ(Answer(player, ShopRefreshTosT{}).result, ShopRefreshResultPo::Success);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::Success);

    Answer(player, ShopRefreshTosT{});
    // The last purchase now lies a minute ahead. Taken as it stands it would keep him waiting for
    // longer than the pause itself, so it must not count.
    player.SetTime(Noon); // the clock was ahead
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::Success);
}

TEST_F(RulesTest, SomeGoodsAreReducedAndSomeCostMedals) {
    auto sold = tables;
    // Clears the goods of the copy, so that the seven rows below fill the tab in a known order:
    // cell 0 holds 101, cell 6 holds 107.
    sold.items = {};
    for (int id = 101; id <= 107; ++id) {
        // The row is copied before it is changed, so the fixture's own tables keep their price. It
        // has to go into both rows and byId, the list and the lookup by id.
        auto row = std::make_shared<ItemCo>(*tables.Item(Part));
        row->id = id;
        row->buyPrice = 1000;
        sold.items.rows.push_back(row);
        sold.items.byId[id] = row;
    }
    Player buyer(sold, 2, false, Noon);
    auto& info = buyer.Info();
    info.gold = 10'000;
    info.tzCoin = info.yzCoin = 100;
    ShopBuyTosT buy;
    buy.tabType = ShopTabTypePo::Part;
    // purse refers to the live field of the buyer, so its value changes with the purchase, and
    // before has to be copied out first. With a price of 1000, cell 2 costs a fifth less and cell
    // 5 half; cells 3 and 6 are paid in the other coins.
    struct {
        int32_t& purse;
        int paid;
    } cases[] = {
        {info.gold, 1000}, {info.gold, 1000}, {info.gold, 800}, {info.tzCoin, 20},
        {info.gold, 1000}, {info.gold, 500},  {info.yzCoin, 4},
    };
    // Each turn buys from another cell, so no pause gets in the way. The five offers for gold come
    // to 4300 of the 10'000.
    for (auto& c : cases) {
        buy.itemId = 101 + buy.cellId;
        int before = c.purse;
        ASSERT_EQ(Answer(buyer, buy).result, ShopBuyResultPo::Success);
        EXPECT_EQ(before - c.purse, c.paid) << "offer " << buy.cellId;
        ++buy.cellId;
    }
    info.gold = 130;
    EXPECT_EQ(Answer(buyer, ShopRefreshTosT{}).result, ShopRefreshResultPo::Success);
    EXPECT_EQ(info.gold, 30);
}

// Fifty parts of one type are added and only the last has quality 5. If 14 offers were drawn
// blindly from the 51 parts, a visitor would see it about one time in four; ten different visitors
// all finding it leaves no room for luck.
TEST_F(RulesTest, TheShopAlwaysHasAPartThatDecidesLateFights) {
    constexpr int Scatter = 7, StrongOne = 150;
    Tables sold = tables;
    for (int id = 101; id <= StrongOne; ++id) {
        auto row = std::make_shared<ItemCo>(*tables.Item(Part));
        row->id = id;
        row->buyPrice = 1000;
        row->pType = Scatter;
        row->quality = id == StrongOne ? 5 : 1;
        sold.items.rows.push_back(row);
        sold.items.byId[id] = row;
    }
    for (int userId = 1; userId <= 10; ++userId) {
        Player visitor(sold, userId, false, Noon);
        ShopDataTosT look;
        look.tabType = ShopTabTypePo::Part;
        // The answer is a temporary, and the offers are held by unique pointers that can't be
        // copied. Moving the list out keeps them alive after this statement.
        auto offers = std::move(Answer(visitor, look).tabData->items);
        EXPECT_EQ(offers.size(), 14u);
        EXPECT_TRUE(std::ranges::any_of(offers, [](auto& offer) { return offer->item->itemId == StrongOne; }));
    }
}

// Three mails are in play: the gift with gold, news with nothing in it, and two keys. The last
// stays behind until the pack has room, while the others are handled around it.
TEST_F(RulesTest, MailsKeepWhatThePackCantTake) {
    GetGiftFromCodeTosT code;
    code.giftCode = "nothing";
    EXPECT_EQ(Answer(player, code).result, GetGiftFromCodeResultPo::NotValidCode);
    code.giftCode = "WELCOME";
    EXPECT_EQ(Answer(player, code).result, GetGiftFromCodeResultPo::Success);
    EXPECT_EQ(Answer(player, code).result, GetGiftFromCodeResultPo::GiftCodeUsed);
    EXPECT_TRUE(player.Game().CeShiWanJiaGiftGeted);
    EXPECT_EQ(Pushed<NotifyNewMailTocT>()->mailCount, 1);
    player.SendMail("news", "", nullptr);
    auto award = std::make_unique<AwardPoT>();
    Player::AddTo(*award, Key, 2);
    player.SendMail("keys", "", std::move(award));

    auto mails = Answer(player, GetMailTosT{}).mails;
    ASSERT_EQ(mails.size(), 3u);
    EXPECT_EQ(mails[1]->status, MailStatusPo::AlreadyGet) << "nothing is in it";
    GetMailAttachmentsTosT take;
    take.mailId = mails[2]->mailId;
    // Leaves one free cell for two keys that need a cell each. The mail must be refused whole,
    // without handing over the first key.
    FillPack();
    int spare = player.Pack()[0]->oid;
    Player::Take(player.Pack(), spare);
    EXPECT_EQ(Answer(player, take).result, GetMailAttachmentsResultPo::PackNotEnoughSpace);
    EXPECT_EQ(player.Pack().size(), 99u) << "all or nothing";

    int gold = player.Info().gold;
    auto all = Answer(player, MailOneKeyGetTosT{});
    // Gold needs no cell, so the gift is collected while the keys are left alone. With nothing
    // else that fits, the next try reports a full pack.
    EXPECT_THAT(all.getAwardMailIds, ElementsAre(mails[0]->mailId));
    EXPECT_EQ(all.update->gold, gold + 1000);
    EXPECT_EQ(Answer(player, MailOneKeyGetTosT{}).result, MailOneKeyGetResultPo::PackFull);
    // The mail with the keys still holds something and must not be deleted.
    EXPECT_THAT(Answer(player, MailOneKeyDeleteTosT{}).deleteMailIds, ElementsAre(mails[0]->mailId, mails[1]->mailId));
    player.Pack().clear();
    EXPECT_EQ(Answer(player, take).update->packItems.size(), 2u);
    EXPECT_EQ(Answer(player, take).result, GetMailAttachmentsResultPo::MailAttackmentsAlreadyGet);
}

// Each login looks whether the mail with the code is needed: not while one is in the box, again
// after it was deleted, and no more once the code is used.
TEST_F(RulesTest, TheGiftCodeComesAgainUntilItIsUsed) {
    auto mailsAfterLogin = [&] {
        Welcome(player);
        return player.state.mails.size();
    };
    EXPECT_EQ(mailsAfterLogin(), 1u);
    EXPECT_EQ(mailsAfterLogin(), 1u);
    Answer(player, MailOneKeyDeleteTosT{});
    EXPECT_EQ(mailsAfterLogin(), 1u);
    GetGiftFromCodeTosT code;
    code.giftCode = "WELCOME";
    Answer(player, code);
    // Using the code sends a mail with the gift. It has to go, or it would be counted after the
    // login.
    player.state.mails.clear();
    EXPECT_EQ(mailsAfterLogin(), 0u);
}

// Each ad pays 10 diamonds. The second is paid ten minutes after the first; the third fails
// because two a day is the limit, and not because of the pause. The next day starts from 0.
TEST_F(RulesTest, AdsPayAFewTimesADay) {
    int diamond = player.Info().diamond;
    EXPECT_EQ(Answer(player, GetAdsDailyAwardTosT{}).leftDiamond, diamond + 10);
    EXPECT_EQ(Answer(player, GetAdsDailyAwardTosT{}).result, GetAdsDailyAwardResultPo::AdsColling);
    player.SetTime(Noon + 600'000);
    EXPECT_EQ(Answer(player, GetAdsDailyAwardTosT{}).adsInfo->count, 2);
    player.SetTime(Noon + 1'200'000);
    EXPECT_EQ(Answer(player, GetAdsDailyAwardTosT{}).result, GetAdsDailyAwardResultPo::NotEnoughCount);
    player.SetTime(Noon + Day);
    EXPECT_EQ(Answer(player, AdsDailyAwardDataTosT{}).adsInfo->count, 0);
}

// What lies ahead of a clock that was put right would never be over.
TEST_F(RulesTest, AClockThatWasAheadKeepsNobodyWaiting) {
    ShopDataTosT shop;
    shop.tabType = ShopTabTypePo::Part;
    Answer(player, shop);
    ShopBuyTosT buy;
    buy.tabType = shop.tabType;
    buy.itemId = Part;
    player.Info().gold = 1000;
    // The purchase and the ad below are stamped a year ahead of the time that is set afterwards.
    player.SetTime(Noon + 365 * Day);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::Success);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::ItemBuyCooling);
    EXPECT_EQ(Answer(player, GetAdsDailyAwardTosT{}).result, GetAdsDailyAwardResultPo::Success);
    player.SetTime(Noon);
    EXPECT_EQ(Answer(player, AdsDailyAwardDataTosT{}).adsInfo->lastTime, 0) << "so that the hall offers it";
    EXPECT_EQ(Answer(player, GetAdsDailyAwardTosT{}).result, GetAdsDailyAwardResultPo::Success);
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::Success);
    // The purchase just made is stamped with the corrected time, so the usual pause applies again.
    EXPECT_EQ(Answer(player, buy).result, ShopBuyResultPo::ItemBuyCooling) << "from now on";
}

// Difficulty 1 is closed to a player without a won city, so each case here starts with one.
struct RunTest : RulesTest {
    RunTest() { WinFirstCity(player); }
    // Uploads a dungeon standing at the given layer, with three rooms, so the room indices 0 to 2
    // exist. Layer 0 is the start of a run, and a higher one continues it.
    static UpdateCopyTosT Run(DungeonTypePo type, int difficulty, int layer) {
        UpdateCopyTosT tos;
        tos.copy = std::make_unique<DungeonPoT>();
        tos.copy->type = type;
        tos.copy->difficulty = difficulty;
        tos.copy->curLayer = std::make_unique<LayerPoT>();
        tos.copy->curLayer->index = layer;
        for (int i = 0; i < 3; ++i) tos.copy->curLayer->rooms.push_back(std::make_unique<RoomPoT>());
        return tos;
    }
};

// Difficulty 0 costs no entry, layer 0 of difficulty 1 costs one, and its next layer costs nothing
// more.
TEST_F(RunTest, RunsAreStoredAndCountedOnce) {
    EXPECT_EQ(Answer(player, Run(DungeonTypePo::Train, 0, 0)).challengeInfo->count, 0);
    EXPECT_EQ(Answer(player, Run(DungeonTypePo::Train, 1, 0)).challengeInfo->count, 1);
    EXPECT_EQ(Answer(player, Run(DungeonTypePo::Train, 1, 1)).challengeInfo->count, 1);

    CompleteRoomTosT room;
    room.difficulty = 1;
    room.layerIndex = 1;
    room.roomIndex = 2;
    EXPECT_EQ(Answer(player, room).result, CompleteRoomResultPo::Success);
    EXPECT_EQ(Answer(player, room).result, CompleteRoomResultPo::AlreadyComplete);
    room.roomIndex = 1;
    EXPECT_EQ(Answer(player, room).result, CompleteRoomResultPo::Success);
    EXPECT_EQ(player.Game().roomCopy->curLayer->curRoomIndex, 2) << "the furthest that he has reached";
    room.roomIndex = 3;
    EXPECT_EQ(Answer(player, room).result, CompleteRoomResultPo::Invalid);

    // The count belongs to the trials, so a dungeon in the city is answered without it.
    EXPECT_FALSE(Answer(player, Run(DungeonTypePo::City, 1, 0)).challengeInfo);
    ChangeSceneTypeTosT scene;
    scene.sceneType = SceneTypePo::Hall;
    Answer(player, scene);
    // Going back to the hall drops the stored run, so there is no room left to complete.
    EXPECT_EQ(Answer(player, room).result, CompleteRoomResultPo::NoData);
    player.Game().guide->guideList.clear(); // he is in the tutorial, whose dungeon is never sent
    EXPECT_EQ(Answer(player, room).result, CompleteRoomResultPo::Success);
}

TEST_F(RunTest, TrainingPaysOnceForEachDifficulty) {
    CompleteTrainingTosT tos;
    tos.difficulty = 1;
    tos.star = 3;
    int diamond = player.Info().diamond;
    // Completing needs a run that was entered before; otherwise the award could be had for the
    // asking.
    EXPECT_EQ(Answer(player, tos).result, CompleteTrainingResultPo::Invalid) << "he hasn't entered it";
    Answer(player, Run(DungeonTypePo::Train, 1, 0));
    auto first = Answer(player, tos);
    EXPECT_EQ(first.levelInfo->star, 3);
    EXPECT_EQ(first.award->diamond, 5);
    EXPECT_EQ(first.update->diamond, diamond + 5);
    EXPECT_EQ(first.update->packItems.at(0)->itemNum, 2);
    tos.star = 1;
    // Completing it again is no error, but the worse result doesn't replace the 3 stars, and
    // neither award nor update is sent.
    auto again = Answer(player, tos);
    EXPECT_EQ(again.levelInfo->star, 3) << "his best counts";
    EXPECT_TRUE(again.levelInfo->awardGet);
    EXPECT_FALSE(again.award || again.update);
    EXPECT_EQ(player.Game().training->completeDifficulty, 1);
    tos.difficulty = 9; // which nobody has made
    // The entry for this day is used up, so the next attempt needs a new day.
    player.SetTime(Noon + Day);
    Answer(player, Run(DungeonTypePo::Train, 9, 0));
    EXPECT_EQ(Answer(player, tos).result, CompleteTrainingResultPo::Invalid);
}

// A refusal comes with a tip to show to the player: first that the trials open after the first
// city difficulty, then that today's entries are used up.
TEST_F(RunTest, WhoMayNotEnterIsToldWhy) {
    auto entry = Run(DungeonTypePo::Train, 1, 0);
    player.Game().city->maxCompleteStep = 0;
    EXPECT_EQ(Answer(player, entry).result, UpdateCopyResultPo::Invalid);
    EXPECT_EQ(Pushed<BroadcastTipTocT>()->tip, "关卡试炼在完成开放城市难度1后开启");
    EXPECT_FALSE(player.Game().roomCopy);
    EXPECT_EQ(Answer(player, Run(DungeonTypePo::Train, 0, 0)).result, UpdateCopyResultPo::Success) << "a novice's run";

    WinFirstCity(player);
    EXPECT_EQ(Answer(player, entry).result, UpdateCopyResultPo::Success);
    // Without this, the tip from the first refusal would still lie among the pushes, and Pushed
    // could hand it out instead of the new one.
    player.pushes.clear();
    EXPECT_EQ(Answer(player, entry).result, UpdateCopyResultPo::Invalid);
    EXPECT_EQ(Pushed<BroadcastTipTocT>()->tip, "关卡试炼今天的次数已用完");
    EXPECT_EQ(Answer(player, Run(DungeonTypePo::Train, 1, 1)).result, UpdateCopyResultPo::Success) << "its next layer";
}

TEST_F(RunTest, EntriesCanBeBoughtAFewTimes) {
    using Result = BuyTrainingChallengeCountResultPo;
    BuyTrainingChallengeCountTosT buy;
    player.Info().diamond = 50;
    EXPECT_EQ(Answer(player, buy).result, Result::NotNeedBuy);
    // An entry can be bought only when none is left, so each turn uses one up first. Two purchases
    // a day are allowed, and the third fails on that limit although the diamonds are short by
    // then, too.
    for (Result expected : {Result::Success, Result::Success, Result::ResetTimesNotEnough}) {
        Answer(player, Run(DungeonTypePo::Train, 1, 0));
        EXPECT_EQ(Answer(player, buy).result, expected);
    }
    player.SetTime(Noon + Day);
    // A new day gives the purchases back but not the diamonds, so now the price is what stops him.
    EXPECT_EQ(Answer(player, RefreshTrainingChallengeCountTosT{}).challengeInfo->resetTimes, 0);
    Answer(player, Run(DungeonTypePo::Train, 1, 0));
    EXPECT_EQ(Answer(player, buy).result, Result::DiamondNotEnough);
}

// Reviving for gold costs 1000 and for diamonds 50: 1500 becomes 500, and 60 becomes 10.
TEST_F(RulesTest, RevivesCostWhatTheyShould) {
    player.Info().gold = 1500;
    player.Info().diamond = 60;
    auto revive = [&](ReliveTypePo type) {
        PlayerReliveTosT tos;
        tos.type = type;
        return Answer(player, tos);
    };
    auto free = revive(ReliveTypePo::Free);
    EXPECT_EQ(free.leftGold, 1500);
    EXPECT_EQ(free.leftDiamond, 60);
    EXPECT_EQ(revive(ReliveTypePo::Free).result, PlayerReliveResultPo::NoReliveTimes);
    EXPECT_EQ(revive(ReliveTypePo::Gold).leftGold, 500);
    EXPECT_EQ(revive(ReliveTypePo::Diamond).leftDiamond, 10);
    EXPECT_EQ(revive(ReliveTypePo::Diamond).result, PlayerReliveResultPo::NoEnoughDiamond);
    EXPECT_EQ(revive(ReliveTypePo::Share).result, PlayerReliveResultPo::UnknownType);
    std::vector<int> counts;
    auto relives = Answer(player, GetReliveInfoTosT{}).relives;
    for (auto& relive : relives) counts.push_back(relive->count);
    // One entry for each kind, also for the one that wasn't used. The refused attempts with Free
    // and Diamond aren't counted.
    EXPECT_THAT(counts, ElementsAre(1, 0, 1, 1));

    player.Info().sceneType = SceneTypePo::BossTrain;
    player.Info().diamond = 50;
    EXPECT_EQ(revive(ReliveTypePo::Diamond).leftDiamond, 0);
    EXPECT_EQ(player.Game().bossTrain->reliveTimes, 1) << "a boss training run counts its revives, too";

    player.SetTime(Noon + Day);
    EXPECT_EQ(revive(ReliveTypePo::Free).result, PlayerReliveResultPo::Success) << "once each day";
}

TEST_F(RulesTest, BossTraining) {
    WinFirstCity(player);
    EnterBossTrainTosT enter;
    enter.data = std::make_unique<BossTrainPoT>();
    enter.data->difficulty = 1;
    // The client's count must be ignored, or it could give itself entries; the answer says 1.
    enter.data->challengeCount = 50; // ours counts
    for (auto type : {BossTrainRoomTypePo::Start, BossTrainRoomTypePo::Boss, BossTrainRoomTypePo::Crate}) {
        enter.data->rooms.push_back(std::make_unique<BossTrainRoomPoT>());
        enter.data->rooms.back()->type = type;
        enter.data->rooms.back()->level = 1;
    }
    EXPECT_EQ(Answer(player, enter).challengeCount, 1);
    // roomIndex starts at 0, which is the start room and has no boss.
    CompleteBossTrainRoomTosT complete;
    EXPECT_EQ(Answer(player, complete).result, CompleteBossTrainRoomResultPo::NotValidBossRoom);
    complete.roomIndex = 1;
    EXPECT_EQ(Answer(player, complete).maxCompleteDifficulty, 1);
    EXPECT_EQ(Answer(player, complete).maxCompleteDifficulty, 0) << "that is no news";

    EnterBossTrainRoomTosT room;
    // One past the last of three rooms, and a number far below zero: both ends of the range have
    // to be checked before the index is used.
    for (int nowhere : {3, std::numeric_limits<int>::min()}) {
        room.roomIndex = nowhere;
        EXPECT_EQ(Answer(player, room).result, EnterBossTrainRoomResultPo::InvalidRoom);
    }
    room.roomIndex = 2;
    auto crate = Answer(player, room);
    EXPECT_EQ(crate.award->items.at(0)->itemId, Key);
    ASSERT_EQ(crate.update->packItems.size(), 1u);
    EXPECT_EQ(crate.update->packItems[0]->key->affixId, 7) << "a key without effect";
    EXPECT_FALSE(Answer(player, room).award);

    // Entering again starts from the beginning, so the boss is alive and the crate behind him is
    // closed, though both were done in the last run.
    Answer(player, enter);
    EXPECT_EQ(Answer(player, room).result, EnterBossTrainRoomResultPo::InvalidRoom) << "behind a boss who still lives";
    Answer(player, complete);
    FillPack();
    // With a full pack the crate still opens, but its award goes into the mailbox.
    EXPECT_TRUE(Answer(player, room).packFullToMail);
    EXPECT_EQ(player.state.mails.size(), 1u);
    // Two entries a day are free, and this is the third. A new one costs 30 diamonds.
    EXPECT_EQ(Answer(player, enter).result, EnterBossTrainResultPo::ChallengeCountNotEnough);
    player.Info().diamond = 30;
    EXPECT_EQ(Answer(player, BuyBossTrainChallengeCountTosT{}).leftDiamond, 0);
    enter.data->rooms.push_back(std::make_unique<BossTrainRoomPoT>(*enter.data->rooms[2]));
    EXPECT_EQ(Answer(player, enter).result, EnterBossTrainResultPo::NoData) << "crates that no table knows";
    enter.data->rooms.pop_back();
    // The purchase set the count back, and the refused upload with the extra crate took nothing,
    // so this entry is number 1.
    EXPECT_EQ(Answer(player, enter).challengeCount, 1);
}

TEST_F(RulesTest, HarderBossTrainingsPayMoreAndOpenOneByOne) {
    auto harder = tables;
    for (int level : {1, 2}) {
        auto row = std::make_shared<BossTrainLevelDifficultyCo>();
        row->difficulty = 2;
        row->level = level;
        row->awardItemIds = "4_3_1"; // medals
        harder.bossTrainLevels.rows.push_back(row);
    }
    Player trained(harder, 2, false, Noon);
    WinFirstCity(trained);
    EnterBossTrainTosT enter;
    enter.data = std::make_unique<BossTrainPoT>();
    enter.data->difficulty = 2;
    // Gives the rooms in the order boss, crate, boss, crate: 0 and 1 belong to level 1, 2 and 3 to
    // level 2.
    for (int level : {1, 2})
        for (auto type : {BossTrainRoomTypePo::Boss, BossTrainRoomTypePo::Crate}) {
            enter.data->rooms.push_back(std::make_unique<BossTrainRoomPoT>());
            enter.data->rooms.back()->type = type;
            enter.data->rooms.back()->level = level;
        }
    EXPECT_EQ(Answer(trained, enter).result, EnterBossTrainResultPo::NoData) << "the first comes first";
    trained.Game().bossTrain->maxCompleteDifficulty = 1;
    EXPECT_EQ(Answer(trained, enter).result, EnterBossTrainResultPo::Success);

    // A copy and not a reference, taken before the boss falls, so the differences below cover both
    // the boss and his crate.
    auto before = trained.Info();
    CompleteBossTrainRoomTosT complete;
    EXPECT_EQ(Answer(trained, complete).maxCompleteDifficulty, 0) << "another boss waits";
    EnterBossTrainRoomTosT crate;
    crate.roomIndex = 1;
    Answer(trained, crate);
    EXPECT_EQ(trained.Info().gold - before.gold, 600);
    EXPECT_EQ(trained.Info().yzCoin - before.yzCoin, 2);
    EXPECT_EQ(trained.Info().tzCoin - before.tzCoin, 3);
    complete.roomIndex = 2;
    // The difficulty counts as won with its last boss. The crate in room 3 is still closed.
    EXPECT_EQ(Answer(trained, complete).maxCompleteDifficulty, 2);
}

// Uploads a small city of two areas, clears the second cell by cell and then uploads it in altered
// forms to move the final boss about.
TEST_F(RulesTest, ACityIsClearedCellByCell) {
    EXPECT_EQ(Answer(player, EnterNextGridTosT{}).result, EnterNextGridResultPo::NoData);
    UpdateCityTosT upload;
    upload.city = std::make_unique<CityPoT>();
    upload.city->worldStep = 3;
    auto area = std::make_unique<AreaPoT>();
    area->id = 1;
    area->finalBossId = 7301;
    // Adds to the area it refers to, so it must not be called after the area has been moved into
    // the upload.
    auto grid = [&](int x, GridTypePo type, int boss, int copy) {
        area->grids.push_back(std::make_unique<GridPoT>());
        area->grids.back()->pt = std::make_unique<PtPo>(x, 0);
        area->grids.back()->type = type;
        area->grids.back()->bossId = boss;
        area->grids.back()->copyData = std::make_unique<GridCopyPoT>();
        area->grids.back()->copyData->copyId = copy;
    };
    grid(0, GridTypePo::Road, 0, 0);
    grid(1, GridTypePo::Road, 0, 0);
    grid(2, GridTypePo::Boss, 7001, 0);
    grid(3, GridTypePo::Copy, 0, 11);
    grid(4, GridTypePo::Copy, 0, 5);
    area->battles.push_back(std::make_unique<BattleAreaPoT>());
    area->battles[0]->pt = std::make_unique<PtPo>(0, 0);
    area->battles[0]->rangePtList = {PtPo(0, 0), PtPo(1, 0)};
    upload.city->areas.push_back(std::make_unique<AreaPoT>());
    upload.city->areas[0]->id = 8;
    upload.city->areas.push_back(std::move(area));
    EXPECT_EQ(Answer(player, upload).lastCreateTime, Noon);
    auto& city = *player.Game().city;
    // The time is kept separately for each step, and step 3 has the third place.
    EXPECT_THAT(city.lastCreateTimes, ElementsAre(0, 0, Noon));

    EnterNextGridTosT enter;
    enter.playerPos = std::make_unique<Vec3Po>(1.f, 0.f, 2.f);
    enter.curAreaId = 1;
    EXPECT_EQ(Answer(player, enter).result, EnterNextGridResultPo::Success);
    EXPECT_EQ(city.curAreaId, 1) << "the place of block 1 in the chain";
    // There are two areas, with the ids 8 and 1, so 2 is neither an id nor a place among them.
    enter.curAreaId = 2;
    EXPECT_EQ(Answer(player, enter).result, EnterNextGridResultPo::Invalid);

    auto clear = [&](int x) {
        CompleteGridTosT tos;
        tos.areaId = 1;
        tos.gridPts = {PtPo(x, 0)};
        return Answer(player, tos);
    };
    // Cells 0 and 1 form one battle, and 0 is its leader. Clearing it completes both, but roads
    // add nothing to the progress.
    auto road = clear(0);
    EXPECT_EQ(road.grids.size(), 2u) << "the leader's whole group";
    EXPECT_TRUE(road.grids[1]->battleComplete);
    EXPECT_EQ(road.progress, 0);
    auto boss = clear(2);
    EXPECT_EQ(boss.progress, 1);
    EXPECT_EQ(boss.grids.at(0)->bossId, 0);
    EXPECT_FALSE(boss.finalBossPt);
    // The final boss appears now although cell 4 is untouched, so that house isn't needed for it.
    // Cell 2 is next to the cleared one and no house.
    auto last = clear(3);
    EXPECT_EQ(last.progress, 2);
    EXPECT_EQ(city.worldProgress, 2) << "for the next login";
    EXPECT_EQ(*last.finalBossPt, PtPo(2, 0)) << "in the open, not inside the house that was cleared";
    EXPECT_FALSE(clear(4).finalBossPt) << "it is open already";
    EXPECT_EQ(clear(9).result, CompleteGridResultPo::NoGrid);

    auto& built = *upload.city->areas[1]; // nothing but houses, and one of them is nowhere
    // Leaves the two houses, cells 3 and 4, and swaps them so that 4 comes first. Taking its point
    // away means that the search meets a cell without a place before it finds the right one.
    built.grids.erase(built.grids.begin(), built.grids.begin() + 3);
    std::swap(built.grids[0], built.grids[1]);
    built.grids[0]->pt = nullptr;
    Answer(player, upload);
    // No open cell is left, so the boss has to stand in the cleared house itself.
    EXPECT_EQ(*clear(3).finalBossPt, PtPo(3, 0));
    built.finalBossId = 0;
    Answer(player, upload);
    EXPECT_FALSE(clear(3).finalBossPt) << "nobody waits behind it";

    EXPECT_EQ(Answer(player, CompleteCityStepTosT{}).maxCompleteStep, 3);
    EXPECT_THAT(player.Game().city->areas, IsEmpty());
    upload.city->worldStep = 1;
    Answer(player, upload);
    // Winning step 1 after step 3 must not lower what he has reached.
    EXPECT_EQ(Answer(player, CompleteCityStepTosT{}).maxCompleteStep, 3);
}

// The box holds 500 mails. The oldest one has a gift and the second is empty, so the 501st must
// push out the second, although dropping the oldest would be simpler.
TEST_F(RulesTest, AFullMailboxLosesWhatIsEmptyFirst) {
    auto gift = [] {
        auto award = std::make_unique<AwardPoT>();
        award->gold = 1;
        return award;
    };
    auto first = player.SendMail("gift", "", gift());
    auto empty = player.SendMail("news", "", nullptr);
    while (player.state.mails.size() < 500) player.SendMail("gift", "", gift());
    player.SendMail("gift", "", gift());
    EXPECT_EQ(player.state.mails.size(), 500u);
    EXPECT_EQ(player.state.mails[0]->mailId, first);
    EXPECT_NE(player.state.mails[1]->mailId, empty);
}

// The third argument makes this player a novice, who starts without any guide entries. Get acts on
// the fixture's player, so the request for the gun is filled by hand.
TEST_F(RulesTest, TheTutorialEndsWithAFreshStart) {
    Player novice(tables, 2, true, Noon);
    EXPECT_THAT(novice.Game().guide->guideList, IsEmpty());
    ChangeNoviceStepTosT step;
    step.noviceStep = 3;
    EXPECT_EQ(Answer(novice, step).noviceStep, 3);
    Answer(novice, CleanWeaponPackTosT{});
    EXPECT_THAT(novice.Carried(), IsEmpty());
    GetItemTosT found;
    found.item = std::make_unique<ItemPoT>();
    found.item->itemId = Gun;
    // The carried cells were emptied just before, so the first free one is 0 and not 1 as for a
    // player who has his starting gun.
    EXPECT_EQ(Answer(novice, found).item->cellId, 0) << "the first weapon comes into the hand";
    auto skipped = Answer(novice, SkipAllNoviceStepTosT{});
    EXPECT_EQ(skipped.weapons.size(), 1u);
    EXPECT_EQ(skipped.guide->guideList.at(0)->value, "True");
    // Skipping ended the tutorial, so the requests meant for it are refused from here on.
    EXPECT_EQ(Answer(novice, SkipAllNoviceStepTosT{}).result, SkipAllNoviceStepResultPo::NotNovice);
    EXPECT_EQ(Answer(novice, CleanWeaponPackTosT{}).result, CleanWeaponPackResultPo::NotNovice);

    UpdateSettingTosT setting;
    setting.pair = std::make_unique<KeyValuePairPoT>();
    setting.pair->key = "graphics";
    for (const char* value : {"1", "2"}) {
        setting.pair->value = value;
        EXPECT_EQ(Answer(novice, setting).pair->value, value);
    }
    // The second value for the same key replaced the first and added no entry.
    EXPECT_EQ(novice.Game().setting->valueList.size(), 1u);
}

} // namespace
} // namespace Tessar::Server
