#pragma once

#include <memory>

#include "platform/scene/component.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Tessar {

namespace Proto {
struct ShopItemPo;
enum class PriceTypePo : int8_t;
} // namespace Proto

// Something that the shop sells, as the server told.
using ShopOffer = std::shared_ptr<const Proto::ShopItemPo>;

// An amount with the sign of its currency; real money has none and reads "¥6".
class ShopPrice : public platform::Component {
public:
    platform::Ref<platform::Image> icon;
    platform::Ref<platform::Text> text;

    void Show(Proto::PriceTypePo type, int64_t price);
    static int64_t AfterDiscounts(const Proto::ShopItemPo& offer); // rounded up; real money has no discounts
    FIELDS_OF(ShopPrice, platform::Component, icon, text)
};

} // namespace Tessar
