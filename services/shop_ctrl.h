#pragma once

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}
namespace Proto {
enum class ShopBuyResultPo : int8_t;
enum class ShopTabTypePo : int8_t;
} // namespace Proto

// The shop on the server, which decides on goods, prices and pauses.
class ShopCtrl : public Singleton<ShopCtrl> {
public:
    using Answer = const Network::ProtoWrapper&;

    void TosShopTabData(Proto::ShopTabTypePo shopTab); // fills the shop panel
    void TosShopRefresh();                             // other goods, for gold
    void TosShopBuy(Proto::ShopTabTypePo tabType, int cellId, int itemId);
    void TocShopTabData(Answer wrapper);
    void TocShopRefresh(Answer wrapper);
    void TocShopBuy(Answer wrapper);

    void ShopBuyErrorHandle(Proto::ShopBuyResultPo result); // tells the player, or the log
};

} // namespace Tessar
