#pragma once

#include "ui/shop_price.h"

namespace platform {
class CellList;
class Text;
} // namespace platform

namespace Tessar {

class UIItemGrid;
namespace Proto {
enum class ShopTabTypePo : int8_t;
}

// Something in the shop from close by, with the key that buys it.
class UIShopItemDetail : public platform::Component {
public:
    platform::Ref<UIItemGrid> _itemGrid;
    platform::Ref<platform::Text> _txtName, _txtDesc;
    platform::Ref<platform::CellList> _weaponHoles; // a mark for each part slot of a weapon
    platform::Ref<platform::CellList> _affixRoot;   // what a weapon can do beyond its kind
    platform::Ref<ShopPrice> _price;                // with all discounts
    ShopOffer Data;
    Proto::ShopTabTypePo tabType = {}; // where it is sold

    void Open(const ShopOffer& offer, Proto::ShopTabTypePo tabType);
    void Close();
    void OnBuyClick();
    FIELDS_OF(UIShopItemDetail, platform::Component, _itemGrid, _txtName, _txtDesc, _weaponHoles, _affixRoot, _price)
    METHODS(UIShopItemDetail, OnBuyClick, Close)

private:
    void UpdateView();
};

} // namespace Tessar
