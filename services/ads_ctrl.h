#pragma once

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// The diamonds that the server pays for watched videos.
class AdsCtrl : public Singleton<AdsCtrl> {
public:
    void TosGetDailyAward();
    void TocGetDailyAward(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
