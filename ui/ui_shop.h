#pragma once

#include <vector>

#include "foundation/ui_behaviour.h"
#include "platform/scene/object.h"
#include "ui/shop_price.h"
#include "ui/widgets.h"

namespace platform {
class CellList;
class Text;
} // namespace platform

namespace Tessar {

class UIItemGrid;
class UIShopItemDetail;
namespace Proto {
struct MonthCardPo;
enum class ShopTabTypePo : int8_t;
} // namespace Proto

// One of the goods.
class ShopItemView : public platform::Component {
public:
    platform::Ref<UIItemGrid> _itemGrid;
    platform::Ref<ShopPrice> _price;                    // what he pays, after all discounts
    platform::Ref<platform::Text> _line1Txt, _line2Txt; // above and below: the discounts, or what a charge brings
    platform::Ref<platform::SceneObject> _discountCommon, _discountSpecial; // plates behind the lines
    platform::Ref<platform::SceneObject> _cover;                            // while it can't be bought again,
    platform::Ref<platform::Text> _leftTimeTxt;                             // and for how long
    ShopOffer Data;
    Proto::ShopTabTypePo tabType = {}; // where it is sold

    void UpdateView(ShopOffer offer, const Proto::MonthCardPo* monthCard);
    void OnFrame() override { ShowCooldown(); }
    void OnBuyClick();
    FIELDS_OF(ShopItemView, platform::Component, _itemGrid, _price, _line1Txt, _line2Txt, _discountCommon,
              _discountSpecial, _cover, _leftTimeTxt)
    METHODS(ShopItemView, OnBuyClick)

private:
    void ShowLines(const std::string& line1, const std::string& line2, bool plates);
    void ShowCooldown();
};

// The shop. ShopCtrl asks the server and tells it.
class UIShop : public UIBehaviour {
public:
    ButtonGroup tabBtnGroup;                  // in the order of Proto::ShopTabTypePo
    platform::Ref<platform::CellList> _items; // of ShopItemView
    platform::Ref<UIShopItemDetail> _itemDetailView;
    platform::Ref<platform::SceneObject> _refreshBtn; // not where the goods never change
    platform::Ref<ShopPrice> _refreshPrice;
    Proto::ShopTabTypePo tab = {};

    void OnCreate() override;
    using UIBehaviour::Open;
    void Open(const std::any& extraParam) override; // a Proto::ShopTabTypePo, or nothing for the tab shown last
    void OnTabClick();                              // asks for what it has
    void OnRefreshClick();                          // other goods, for gold

    void UpdateView(const std::vector<ShopOffer>& offers, Proto::ShopTabTypePo tabType,
                    const Proto::MonthCardPo* monthCard);
    void UpdateSingleItemView(const ShopOffer& offer, const Proto::MonthCardPo* monthCard); // it was bought
    void ShowItemDetail(const ShopOffer& offer, Proto::ShopTabTypePo tabType);
    void CloseItemDetail();
    FIELDS_OF(UIShop, UIBehaviour, tabBtnGroup, _items, _itemDetailView, _refreshBtn, _refreshPrice)
    METHODS(UIShop, OnRefreshClick)

private:
    void ChooseTab(int index);
};

} // namespace Tessar
