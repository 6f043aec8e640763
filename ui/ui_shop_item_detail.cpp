/*
 * Fills an enlarged view of one shop offer and sends the purchase. Open stores the offer and its
 * tab, then fills the view from them; OnBuyClick later sends both to ShopCtrl. Data doubles as the
 * open mark: Close empties it, so a click that comes after closing buys nothing.
 */
#include "ui/ui_shop_item_detail.h"

#include "app/data/data_loader.h"
#include "app/data/item_tables.h"
#include "app/game_context.h"
#include "combat/weapons/weapon_ctrl.h"
#include "net/proto/shop_generated.h"
#include "platform/scene/object.h"
#include "platform/ui/cell_list.h"
#include "platform/ui/text.h"
#include "services/analytics_sdk.h"
#include "services/item_helper.h"
#include "services/item_proto_converter.h"
#include "services/item_vo.h"
#include "services/shop_ctrl.h"
#include "ui/affix_lines.h"
#include "ui/item_cell.h"
#include "ui/item_text.h"
#include "ui/ui_item_grid.h"
#include "units/player.h"

namespace Tessar {

void UIShopItemDetail::Open(const ShopOffer& offer, Proto::ShopTabTypePo where) {
    Data = offer;
    tabType = where;
    gameObject()->SetActive(true);
    UpdateView();
}

void UIShopItemDetail::UpdateView() {
    auto item = ItemProtoConverter::ToItemVo(*Data->item());
    _itemGrid->SetItem(item);
    _price->Show(Data->priceType(), ShopPrice::AfterDiscounts(*Data));
    // Goods without a table row get a default ItemCo, so the lines below need no null check.
    auto row = item->config ? *item->config : ItemCo();
    _txtName->text = row.name;
    _txtName->color = ItemCell::QualityColor(row.quality);
    auto hero = GameContext::hero;
    _txtDesc->text = ItemText::Lines(row, hero ? hero->WeaponCtrl->ItemAt(0).get() : nullptr);
    auto weapon = row.gType == ItemType::Weapon ? DataLoader::Instance().GetWeapon(row.pType) : nullptr;
    _weaponHoles->SetCount(row.gType == ItemType::Weapon ? ItemHelper::GetWeaponHole(row.quality) : 0);
    AffixLines::Show(*_affixRoot, weapon ? weapon->tempAffixIds : std::vector<int>());
}

void UIShopItemDetail::Close() {
    Data = nullptr;
    gameObject()->SetActive(false);
}

void UIShopItemDetail::OnBuyClick() {
    if (!Data) return;
    // Close empties Data, so this copy keeps the offer for the request and the analytics call. A
    // second click finds Data empty and sends no second request.
    auto offer = Data;
    Close();
    ShopCtrl::Instance().TosShopBuy(tabType, offer->item()->cellId(), offer->item()->itemId());
    AnalyticsSdk::ShopBuyEx(offer->item()->itemId(), static_cast<int>(offer->priceType()));
}

} // namespace Tessar

RECORD(Tessar::UIShopItemDetail)
