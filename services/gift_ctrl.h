#pragma once

#include <string>

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// Gift codes. What they bring comes by mail.
class GiftCtrl : public Singleton<GiftCtrl> {
public:
    void TosGetGift(const std::string& giftCode);
    void TocGetGift(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
