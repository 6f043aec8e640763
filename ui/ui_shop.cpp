/*
 * Shows the goods of one shop tab at a time. Opening the panel or choosing a tab asks ShopCtrl for
 * its data; UpdateView fills the rows when the answer comes, and UpdateSingleItemView renews a
 * single one. A tap on a row goes up to UIShop, which opens the detail view. The member tab holds
 * what the player wants now, and a list for another tab is dropped.
 */
#include "ui/ui_shop.h"

#include <fmt/format.h>

#include "app/data/general.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "foundation/game_const.h"
#include "foundation/time_util.h"
#include "net/net_proxy.h"
#include "net/proto/shop_generated.h"
#include "net/server_time.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/shop_ctrl.h"
#include "ui/ui_item_grid.h"
#include "ui/ui_shop_item_detail.h"

namespace Tessar {

using Proto::ShopTabTypePo;

namespace {

constexpr int MonthCard = 2; // the kind of charge

int DaysLeft(const Proto::MonthCardPo* card) {
    constexpr int Day = 86400; // seconds
    // The end date is in seconds; it is widened before the multiplication, as milliseconds would
    // overflow an int.
    int left = card ? ServerTime::SecondsUntil(card->endDate() * int64_t(1000)) : 0;
    // A day that has begun counts in full: 90000 seconds are 2 days, 86400 are 1, and no card
    // gives 0.
    return left / Day + (left % Day > 0);
}

// Both ids must match, so the same item offered in two cells counts as two offers.
bool SameOffer(const Proto::ShopItemPo& a, const Proto::ShopItemPo& b) {
    return a.item()->itemId() == b.item()->itemId() && a.item()->cellId() == b.item()->cellId();
}

} // namespace

// ---- one of the goods

void ShopItemView::UpdateView(ShopOffer offer, const Proto::MonthCardPo* monthCard) {
    // The parameter has been moved from after this, so everything below reads Data.
    Data = std::move(offer);
    auto item = ItemProtoConverter::ToItemVo(*Data->item());
    // Comes before ShowCooldown, which takes the item back from the grid to learn its buyInterval.
    _itemGrid->SetItem(item);
    _price->Show(Data->priceType(), ShopPrice::AfterDiscounts(*Data));
    if (!item->config || item->config->gType != ItemType::Charge) {
        // A discount of 20 gives "折扣-20%"; zero gives an empty line, for which ShowLines hides the
        // plate.
        auto percent = [](auto* words, int value) { return value > 0 ? fmt::format("{}-{}%", words, value) : ""; };
        ShowLines(percent("折扣", Data->discount()), percent("月卡", Data->monthCardDiscount()), true);
    } else if (item->config->pType == MonthCard) {
        int bought = monthCard ? monthCard->totalDay() : 0;
        ShowLines(fmt::format("已购买{}天", bought), fmt::format("剩余{}天", DaysLeft(monthCard)), false);
    } else {
        // For a charge that isn't a month card, nextLvId holds the number of diamonds and not a
        // next level.
        ShowLines(fmt::format("{}钻石", item->config->nextLvId), "首充翻倍", false);
    }
    ShowCooldown();
}

void ShopItemView::ShowLines(const std::string& line1, const std::string& line2, bool plates) {
    _line1Txt->text = line1;
    _line2Txt->text = line2;
    _discountCommon->SetActive(plates && !line1.empty());
    _discountSpecial->SetActive(plates && !line2.empty());
}

void ShopItemView::ShowCooldown() {
    if (!Data) return;
    auto& item = _itemGrid->PackageItem;
    int pause = item && item->config ? item->config->buyInterval : 0;
    // A lastBuyTime of zero means no purchase to wait for, so the cover stays off.
    int left = Data->lastBuyTime() > 0 ? ServerTime::SecondsLeft(pause, Data->lastBuyTime()) : 0;
    _cover->SetActive(left > 0);
    if (left > 0) _leftTimeTxt->text = TimeUtil::ToTimeMMSS(left);
}

void ShopItemView::OnBuyClick() {
    // The cover doubles as the lock: while it shows, a tap doesn't open the details.
    if (Data && !_cover->activeSelf()) gameObject()->GetComponentInParent<UIShop>()->ShowItemDetail(Data, tabType);
}

// ---- the panel

void UIShop::OnCreate() {
    tabBtnGroup.Listen({this, &UIShop::ChooseTab});
    _refreshPrice->Show(Proto::PriceTypePo::Gold, GeneralNumber(GeneralKeyConst::ShopRefresh_CostGold_Id));
}

void UIShop::Open(const std::any& extraParam) {
    UIBehaviour::Open();
    CloseItemDetail();
    // The pointer form gives null instead of throwing when the parameter is empty or of another
    // type, and the tab used last then stays. A value outside Part to Gift falls back to Charge.
    if (auto* wanted = std::any_cast<ShopTabTypePo>(&extraParam))
        tab = *wanted >= ShopTabTypePo::Part && *wanted <= ShopTabTypePo::Gift ? *wanted : ShopTabTypePo::Charge;
    tabBtnGroup.Select(static_cast<int>(tab));
    // Called directly because ChooseTab ignores the tab that is already chosen; this way each
    // opening asks for new data.
    OnTabClick();
    AnalyticsSdk::ShopOpen();
}

void UIShop::ChooseTab(int index) {
    if (index == static_cast<int>(tab)) return;
    tab = static_cast<ShopTabTypePo>(index);
    tabBtnGroup.Select(index);
    OnTabClick();
}

void UIShop::OnTabClick() {
    bool connected = GameContext::NetClient->Connected();
    _refreshBtn->SetActive(connected && tab < ShopTabTypePo::Gift); // boxes, and what costs money, stay the same
    // Without a connection no answer will replace the rows, so those of the former tab are
    // removed.
    if (connected) ShopCtrl::Instance().TosShopTabData(tab);
    else _items->SetCount(0);
}

void UIShop::OnRefreshClick() { ShopCtrl::Instance().TosShopRefresh(); }

void UIShop::UpdateView(const std::vector<ShopOffer>& offers, ShopTabTypePo tabType,
                        const Proto::MonthCardPo* monthCard) {
    if (tabType != tab) return; // the player has gone on to another one
    _items->Fill(offers, [&](ShopItemView& row, const ShopOffer& offer) {
        // The row keeps its tab because OnBuyClick hands it to the detail view along with the
        // offer.
        row.tabType = tabType;
        row.UpdateView(offer, monthCard);
    });
}

void UIShop::UpdateSingleItemView(const ShopOffer& offer, const Proto::MonthCardPo* monthCard) {
    for (int i = 0; i < _items->Count(); ++i) {
        auto row = _items->At<ShopItemView>(i);
        // A row without an offer is passed over, and the search ends at the first match.
        if (!row->Data || !SameOffer(*row->Data, *offer)) continue;
        row->UpdateView(offer, monthCard);
        break;
    }
    // He may be looking at something else by now.
    if (_itemDetailView->Data && SameOffer(*_itemDetailView->Data, *offer)) CloseItemDetail();
}

void UIShop::ShowItemDetail(const ShopOffer& offer, ShopTabTypePo tabType) { _itemDetailView->Open(offer, tabType); }
void UIShop::CloseItemDetail() { _itemDetailView->Close(); }

} // namespace Tessar

RECORD(Tessar::ShopItemView)
RECORD(Tessar::UIShop)
