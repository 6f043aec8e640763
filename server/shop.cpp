/*
 * Answers requests about the shop, gift codes and the daily reward for ads by changing the
 * player's state directly. Tab makes a tab's offers when they are first asked for and keeps them
 * in the state, so a purchase meets the same offers that were shown. A refresh drops all tabs:
 * ClearOffers moves running pauses into purchases, and MakeTab takes them back when the item is
 * offered again. Welcome mails the first gift code until it is redeemed.
 */
#include <algorithm>
#include <fmt/format.h>

#include "app/data/item_tables.h"
#include "foundation/game_const.h"
#include "server/answers.h"
#include "server/gifts.h"
#include "services/discounted.h"
#include "services/item_vo.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr int OffersInTab = 14;
// Places count from 0 and repeat after seven, so in a full tab of 14 the places 2 and 9 get 20
// percent off, and 5 and 12 get 50.
constexpr int Discounts[] = {0, 0, 20, 0, 0, 50, 0}; // percent, by the place in the tab, again and again
constexpr int TzCoinWorth = 50, YzCoinWorth = 300;   // gold
constexpr int AdAward = 10;                          // diamonds

// Every player may redeem each code once.
struct Gift {
    // Must be written in capitals without spaces, as the player's input is brought into that form
    // before it is compared.
    const char* code;
    int gold, diamond;
};
constexpr Gift Gifts[] = {{"WELCOME", 1000, 200}};

// Nothing comes back for rows that no tab offers. Charge is decided before the prices are looked
// at, as those goods sell for changePrice and may lack the other two.
std::optional<ShopTabTypePo> TabOf(const Tables& tables, const ItemCo& row) {
    if (row.gType == ItemType::Charge) return ShopTabTypePo::Charge;
    if (row.diamondPrice <= 0 && row.buyPrice <= 0) return {}; // not for sale
    switch (row.gType) {
    case ItemType::Part: return ShopTabTypePo::Part;
    case ItemType::Gift: return ShopTabTypePo::Gift;
    case ItemType::Weapon: {
        auto* weapon = tables.Weapon(row);
        return weapon && weapon->petId > 0 ? ShopTabTypePo::Pet : ShopTabTypePo::Weapon;
    }
    default: return {};
    }
}

// A strong one decides late fights, so that nobody has to look for it for long.
bool IsStrongScatterPart(const ItemCo* row) {
    constexpr int Scatter = 7, Orange = 5;
    return row->gType == ItemType::Part && row->pType == Scatter && row->quality >= Orange;
}

// Some goods cost medals instead of gold, by the place in the tab.
void TakeMedals(ShopItemPoT& offer, size_t place) {
    // In a full tab these are the places 3 and 10 for TZCoin, 6 and 13 for YZCoin. Discounts has 0
    // at all of them.
    place %= std::size(Discounts);
    if (place != 3 && place != 6) return;
    offer.priceType = place == 3 ? PriceTypePo::TZCoin : PriceTypePo::YZCoin;
    int worth = place == 3 ? TzCoinWorth : YzCoinWorth;
    // Rounds up, so that a positive gold price never becomes 0: 1020 gold at 50 each cost 21
    // medals, 1000 cost 20.
    offer.price = (offer.price + worth - 1) / worth;
}

bool Pauses(const Player& player, int itemId, int64_t lastBuyTime) {
    auto* row = player.tables.Item(itemId);
    // buyInterval is in seconds and the times in milliseconds; the product is formed in 64 bits so
    // that a long interval can't overflow. With an interval of 60, something bought at 1000000 can
    // be bought again from 1060000 on. A time of 0 means never bought.
    return row && lastBuyTime > 0 && lastBuyTime + row->buyInterval * int64_t(1000) > player.Now();
}

// New offers end no pause: what still pauses is remembered until it is offered again.
void ClearOffers(Player& player) {
    auto& purchases = player.state.purchases;
    for (auto& tab : player.state.shop)
        for (auto& offer : tab->items) {
            auto purchase = std::make_unique<PurchaseT>();
            purchase->itemId = offer->item->itemId;
            purchase->time = offer->lastBuyTime;
            purchases.push_back(std::move(purchase));
        }
    // Drops offers that were never bought as well as pauses that have run out since earlier
    // refreshes, so the list holds only what still matters.
    std::erase_if(purchases, [&](auto& one) { return !Pauses(player, one->itemId, one->time); });
    player.state.shop.clear();
}

// When it was bought, if it still paused when its last offer went; else 0.
int64_t TakePurchase(Player& player, int itemId) {
    auto& purchases = player.state.purchases;
    auto found = std::ranges::find_if(purchases, [=](auto& one) { return one->itemId == itemId; });
    if (found == purchases.end()) return 0;
    int64_t time = (*found)->time;
    // From here the new offer carries the time, and ClearOffers brings it back. Left in the list,
    // the item would be there twice after the next refresh.
    purchases.erase(found);
    return time;
}

std::unique_ptr<ShopTabPoT> MakeTab(Player& player, ShopTabTypePo type) {
    std::vector<const ItemCo*> goods;
    for (auto& row : player.tables.items.rows)
        if (TabOf(player.tables, *row) == type) goods.push_back(row.get());
    // Goods are thrown out at random until 14 are left, and the rest keep the order of the table.
    // With 14 or fewer, all are offered.
    while (goods.size() > OffersInTab) {
        auto one = goods.begin() + player.Random(static_cast<int>(goods.size()));
        // The last strong scatter part is spared and the loop draws again. That comes to an end,
        // as at most one item is spared while more than 14 are left.
        if (!IsStrongScatterPart(*one) || std::ranges::count_if(goods, IsStrongScatterPart) > 1) goods.erase(one);
    }

    auto tab = std::make_unique<ShopTabPoT>();
    tab->type = type;
    for (auto* row : goods) {
        auto offer = std::make_unique<ShopItemPoT>();
        offer->item = player.Make(row->id, 1);
        offer->item->oid = 0;
        // The place in the tab, which the client sends back when it buys. Until the offer is
        // pushed below, the size of the list is this offer's own place.
        offer->item->cellId = static_cast<int>(tab->items.size());
        offer->lastBuyTime = TakePurchase(player, row->id);
        // The same order of cases as for the price below: a row with both prices sells for
        // diamonds. If the two orders differed, a price would be paid in the wrong currency.
        offer->priceType = type == ShopTabTypePo::Charge ? PriceTypePo::Cash
                           : row->diamondPrice > 0       ? PriceTypePo::Diamond
                                                         : PriceTypePo::Gold;
        offer->price = type == ShopTabTypePo::Charge ? row->changePrice
                       : row->diamondPrice > 0       ? row->diamondPrice
                                                     : row->buyPrice;
        // Only gold prices turn into medals, so this has to follow the choice of currency and
        // price.
        if (offer->priceType == PriceTypePo::Gold) TakeMedals(*offer, tab->items.size());
        if (offer->priceType != PriceTypePo::Cash)
            offer->discount = Discounts[tab->items.size() % std::size(Discounts)];
        tab->items.push_back(std::move(offer));
    }
    return tab;
}

ShopTabPoT* Tab(Player& player, ShopTabTypePo type) {
    // The type comes straight from the request, so it may be a number that names no tab.
    if (type < ShopTabTypePo::MIN || type > ShopTabTypePo::MAX) return nullptr;
    auto& tabs = player.state.shop;
    auto found = std::ranges::find_if(tabs, [=](auto& tab) { return tab->type == type; });
    // The state owns the tab, and the pointer stays good when other tabs are added, but not after
    // ClearOffers.
    return found == tabs.end() ? tabs.emplace_back(MakeTab(player, type)).get() : found->get();
}

} // namespace

ShopDataTocT Answer(Player& player, const ShopDataTosT& tos) {
    ShopDataTocT toc;
    auto* tab = Tab(player, tos.tabType);
    if (!tab) return Refuse(toc, ShopDataResultPo::UnknownTab);
    // A copy, as the answer owns its data and the offers must stay in the state.
    toc.tabData = std::make_unique<ShopTabPoT>(*tab);
    toc.monthCard = std::make_unique<MonthCardPoT>();
    return toc;
}

// The request doesn't say which tab is open, so all get new offers.
ShopRefreshTocT Answer(Player& player, const ShopRefreshTosT&) {
    ShopRefreshTocT toc;
    // Without a row for the price, a refresh is free.
    int price = player.tables.General(GeneralKeyConst::ShopRefresh_CostGold_Id, 0);
    if (player.Info().gold < price) return Refuse(toc, ShopRefreshResultPo::GoldNotEnough);
    player.Info().gold -= price;
    // No tab is made here; each is filled again when it is next asked for.
    ClearOffers(player);
    return toc;
}

ShopBuyTocT Answer(Player& player, const ShopBuyTosT& tos) {
    ShopBuyTocT toc;
    auto* tab = Tab(player, tos.tabType);
    if (!tab) return Refuse(toc, ShopBuyResultPo::TryAfterRefresh);
    auto offer = std::ranges::find_if(tab->items, [&](auto& offer) {
        // Place and item must both match. After a refresh the same place may hold something else,
        // and the client could otherwise pay for goods it didn't see.
        return offer->item->cellId == tos.cellId && offer->item->itemId == tos.itemId;
    });
    auto* row = offer == tab->items.end() ? nullptr : player.tables.Item(tos.itemId);
    if (!row) return Refuse(toc, ShopBuyResultPo::ItemNotFound);
    auto& bought = **offer;
    if (Pauses(player, row->id, bought.lastBuyTime)) return Refuse(toc, ShopBuyResultPo::ItemBuyCooling);

    auto& info = player.Info();
    // Points at the player's own balance, so that checking, paying and paying back all work on the
    // same currency.
    int32_t* purse = nullptr;
    switch (bought.priceType) {
    case PriceTypePo::Gold: purse = &info.gold; break;
    case PriceTypePo::Diamond: purse = &info.diamond; break;
    case PriceTypePo::TZCoin: purse = &info.tzCoin; break;
    case PriceTypePo::YZCoin: purse = &info.yzCoin; break;
    case PriceTypePo::Cash: return Refuse(toc, ShopBuyResultPo::CashNotEnable);
    }
    int price = static_cast<int>(Discounted(bought.price, bought.discount, bought.monthCardDiscount));
    if (*purse < price) {
        // Looked up by the number of the price type, so the order here has to follow PriceTypePo.
        constexpr ShopBuyResultPo poor[] = {ShopBuyResultPo::GoldNotEnough, ShopBuyResultPo::DiamondNotEnough,
                                            ShopBuyResultPo::TZCoinNotEnough, ShopBuyResultPo::YZCoinNotEnough};
        return Refuse(toc, poor[static_cast<int>(bought.priceType)]);
    }

    toc.awardItem = std::make_unique<AwardPoT>();
    auto* gift = player.tables.Gift(row->id);
    // A gift puts its contents into the award, one of each entry, instead of itself.
    if (gift && !gift->itemArray.empty()) // it is opened at once
        for (int itemId : gift->itemArray) Player::AddTo(*toc.awardItem, itemId, 1);
    else Player::AddTo(*toc.awardItem, row->id, 1);
    *purse -= price;
    // The price has already been taken. If Grant returns nothing, it is paid back and the award
    // removed from the answer, so a full pack costs nothing.
    toc.update = player.Grant(*toc.awardItem);
    if (!toc.update) {
        *purse += price;
        toc.awardItem = nullptr;
        return Refuse(toc, ShopBuyResultPo::PackFull);
    }
    // Starts the pause. The offer stays in the tab, and the copy below already shows the new time.
    bought.lastBuyTime = player.Now();
    toc.buyItem = std::make_unique<ShopItemPoT>(bought);
    toc.monthCard = std::make_unique<MonthCardPoT>();
    return toc;
}

void Welcome(Player& player) {
    auto text = fmt::format(
        "欢迎来到这座城市！\n\n这是给你的礼包码：{}\n\n在菜单里点“礼包兑换”输入它，礼物随后就到邮箱。", Gifts[0].code);
    // Runs at each game login, so the mail must be recognized by its text. Somebody who lost it
    // without redeeming a code gets it again.
    bool hasIt = std::ranges::any_of(player.state.mails, [&](auto& mail) { return mail->content == text; });
    if (!hasIt && !player.Game().CeShiWanJiaGiftGeted) player.SendMail("欢迎", text, nullptr);
}

GetGiftFromCodeTocT Answer(Player& player, const GetGiftFromCodeTosT& tos) {
    GetGiftFromCodeTocT toc;
    if (player.IsNovice()) return Refuse(toc, GetGiftFromCodeResultPo::NoviceCanNotUse);
    std::string code; // as written on any keyboard
    // Spaces vanish and small letters become capitals, so "wel come" is read as WELCOME. Other
    // characters stay and make the code invalid.
    for (char letter : tos.giftCode)
        if (letter != ' ') code += letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    auto gift = std::ranges::find_if(Gifts, [&](auto& gift) { return code == gift.code; });
    if (gift == std::end(Gifts)) return Refuse(toc, GetGiftFromCodeResultPo::NotValidCode);
    auto& used = player.state.giftCodes;
    if (std::ranges::find(used, code) != used.end()) return Refuse(toc, GetGiftFromCodeResultPo::GiftCodeUsed);
    used.push_back(code);
    // Keeps Welcome from sending the code again, even when its mail is gone.
    player.Game().CeShiWanJiaGiftGeted = true;
    auto award = std::make_unique<AwardPoT>();
    award->gold = gift->gold;
    award->diamond = gift->diamond;
    player.SendMail("礼包", "感谢你的支持，请查收礼包。", std::move(award));
    return toc;
}

AdsDailyAwardDataTocT Answer(Player& player, const AdsDailyAwardDataTosT&) {
    AdsDailyAwardDataTocT toc;
    toc.adsInfo = Copy(player.state.ads);
    return toc;
}

GetAdsDailyAwardTocT Answer(Player& player, const GetAdsDailyAwardTosT&) {
    GetAdsDailyAwardTocT toc;
    auto& ads = *player.state.ads;
    // Without a row for the daily count the limit is 0, and every request is refused.
    if (ads.count >= player.tables.General(GeneralKeyConst::Ads_DailyCount_Id, 0))
        return Refuse(toc, GetAdsDailyAwardResultPo::NotEnoughCount);
    // The cooling time is in seconds, the clock in milliseconds. A lastTime of 0 means no award
    // yet, so the first one needn't wait.
    if (ads.lastTime > 0 &&
        player.Now() - ads.lastTime < player.tables.General(GeneralKeyConst::Ads_Cooling_Id, 0) * int64_t(1000))
        return Refuse(toc, GetAdsDailyAwardResultPo::AdsColling);
    ++ads.count;
    ads.lastTime = player.Now();
    toc.leftDiamond = player.Info().diamond = Player::Plus(player.Info().diamond, AdAward);
    toc.adsInfo = Copy(player.state.ads);
    return toc;
}

} // namespace Tessar::Server
