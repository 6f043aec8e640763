/*
 * Asks the server for the goods of a tab, for other goods and for a purchase, and shows the
 * answers. Each request names the Toc method that receives its answer, and the panel is changed
 * only from there. After a refresh the gold is asked for and the open panel's tab clicked anew,
 * while the answer to a purchase itself brings the pack update, the award and the bought offer.
 */
#include "services/shop_ctrl.h"

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "foundation/debugger.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "net/proto_read.h"
#include "services/analytics_sdk.h"
#include "services/item_vo.h"
#include "services/mail_proto_converter.h"
#include "services/pack_ctrl.h"
#include "ui/tip_helper.h"
#include "ui/ui.h"
#include "ui/ui_get_award_effect.h"
#include "ui/ui_shop.h"

namespace Tessar {

using Proto::ShopBuyResultPo;

namespace {

constexpr platform::Color Red(1, 0, 0, 1), Green(0, 1, 0, 1);

// The things in such a gift are shown piece by piece.
bool ComesInPieces(const Proto::ShopItemPo* bought) {
    constexpr int Pieces = 2;
    // Each step gives null if the one before found nothing, so a purchase without an item, an item
    // without a row and one that is no gift all end as false.
    auto row = bought && bought->item() ? DataLoader::Instance().GetItem(bought->item()->itemId()) : nullptr;
    auto gift = row && row->gType == ItemType::Gift ? DataLoader::Instance().GetGift(row->id) : nullptr;
    return gift && gift->giftType == Pieces;
}

} // namespace

void ShopCtrl::TosShopTabData(Proto::ShopTabTypePo shopTab) {
    GameContext::NetClient->Request<Proto::ShopDataTos>({this, &ShopCtrl::TocShopTabData}, shopTab);
}

void ShopCtrl::TocShopTabData(Answer wrapper) {
    auto& toc = wrapper.As<Proto::ShopDataToc>();
    if (toc.result() != Proto::ShopDataResultPo::Success)
        return utils::Debugger::LogError("获取商店数据失败：{0}", toc.result());
    auto panel = UI::Panel<UIShop>();
    // The answer may come when there is no shop panel; then it is dropped.
    if (!panel || !toc.tabData()) return;
    std::vector<ShopOffer> offers;
    // Offers without an item are left out, so each one that reaches the panel has one.
    for (auto* offer : Each(toc.tabData()->items()))
        if (offer->item()) offers.push_back(wrapper.Keep(offer));
    panel->UpdateView(offers, toc.tabData()->type(), toc.monthCard());
}

void ShopCtrl::TosShopRefresh() {
    // All tabs get other goods, whatever is named here.
    GameContext::NetClient->Request<Proto::ShopRefreshTos>({this, &ShopCtrl::TocShopRefresh},
                                                           Proto::ShopTabTypePo::Part, 0);
    // Counted when it is asked for, whatever the server answers.
    AnalyticsSdk::ShopRefresh();
}

void ShopCtrl::TocShopRefresh(Answer wrapper) {
    auto result = wrapper.As<Proto::ShopRefreshToc>().result();
    // Too little gold is the one failure that the player is told of; the others end below without
    // a tip.
    if (result == Proto::ShopRefreshResultPo::GoldNotEnough) TipHelper::ShowTip("金币不足", Red);
    if (result != Proto::ShopRefreshResultPo::Success) return;
    // The answer tells neither the new goods nor what is left in the purse.
    PackCtrl::Instance().TosGetGold(0);
    if (auto panel = UI::Panel<UIShop>(); panel && panel->IsOpen()) panel->OnTabClick();
}

void ShopCtrl::TosShopBuy(Proto::ShopTabTypePo tabType, int cellId, int itemId) {
    GameContext::NetClient->Request<Proto::ShopBuyTos>({this, &ShopCtrl::TocShopBuy}, tabType, cellId, itemId);
    AnalyticsSdk::ShopBuy();
}

void ShopCtrl::TocShopBuy(Answer wrapper) {
    auto& toc = wrapper.As<Proto::ShopBuyToc>();
    if (toc.result() != ShopBuyResultPo::Success) return ShopBuyErrorHandle(toc.result());
    TipHelper::ShowTip("购买成功", Green);
    // The pack takes its update before the award is shown, and whether or not a panel is there.
    if (toc.update()) PackCtrl::Instance().TakeUpdate(*toc.update());
    if (toc.awardItem())
        if (auto panel = UI::Open<UIGetAwardEffect>())
            panel->ShowAward(MailProtoConverter::ToAwardVo(*toc.awardItem(), ComesInPieces(toc.buyItem())));
    // Without a shop panel the purchase is complete all the same; only the offer's view is left as
    // it is.
    if (auto panel = UI::Panel<UIShop>(); panel && toc.buyItem() && toc.buyItem()->item())
        panel->UpdateSingleItemView(wrapper.Keep(toc.buyItem()), toc.monthCard());
}

void ShopCtrl::ShopBuyErrorHandle(ShopBuyResultPo result) {
    switch (result) {
    // SysError gives neither a tip nor a log line; a result without a case of its own goes to the
    // log.
    case ShopBuyResultPo::SysError: return;
    case ShopBuyResultPo::PackFull: return TipHelper::ShowTip("背包已满", Red);
    case ShopBuyResultPo::TryAfterRefresh: return TipHelper::ShowTip("请刷新标签页数据再试", Red);
    case ShopBuyResultPo::ItemBuyCooling: return TipHelper::ShowTip("物品购买冷却中，请稍后再试", Red);
    case ShopBuyResultPo::ItemNotFound: return TipHelper::ShowTip("物品已不在列表中，请刷新界面", Red);
    case ShopBuyResultPo::GoldNotEnough: return TipHelper::ShowTip("金币不足", Red);
    case ShopBuyResultPo::DiamondNotEnough: return TipHelper::ShowTip("钻石不足", Red);
    case ShopBuyResultPo::TZCoinNotEnough: return TipHelper::ShowTip("挑战勋章不足", Red);
    case ShopBuyResultPo::YZCoinNotEnough: return TipHelper::ShowTip("勇者勋章不足", Red);
    case ShopBuyResultPo::CashNotEnable: return TipHelper::ShowTip("暂未开放充值", Red);
    default: return utils::Debugger::LogError("购买失败：{0}", result);
    }
}

} // namespace Tessar
