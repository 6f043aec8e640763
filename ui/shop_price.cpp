/*
 * Shows a price with its currency icon or the cash sign, and works out what an offer costs once
 * both its discounts are passed to Discounted.
 */
#include "ui/shop_price.h"

#include "net/proto/shop_generated.h"
#include "platform/scene/object.h"
#include "platform/ui/image.h"
#include "platform/ui/text.h"
#include "services/discounted.h"

namespace Tessar {

using Proto::PriceTypePo;

void ShopPrice::Show(PriceTypePo type, int64_t price) {
    constexpr const char* Signs[] = {"Icons/coin", "Icons/diamond", "Icons/challengeMedal", "Icons/braveMedal"};
    auto kind = static_cast<size_t>(type);
    // The enum's value is the index into Signs, so 0 to 3 have an icon. Anything else hides it,
    // also a negative value, which becomes huge as size_t.
    bool known = kind < std::size(Signs);
    icon->gameObject()->SetActive(known);
    if (known) icon->sprite = std::string(Signs[kind]);
    text->text = (type == PriceTypePo::Cash ? "¥" : "") + std::to_string(price);
}

int64_t ShopPrice::AfterDiscounts(const Proto::ShopItemPo& offer) {
    if (offer.priceType() == PriceTypePo::Cash) return offer.price();
    return Discounted(offer.price(), offer.discount(), offer.monthCardDiscount());
}

} // namespace Tessar

RECORD(Tessar::ShopPrice)
