#pragma once

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// Tells the server of the training modes.
class BossTrainCtrl : public Singleton<BossTrainCtrl> {
public:
    // Further entries of today, for diamonds.
    void TosBuyStageChalCount();
    void TosBuyChalCount();
    void TocBuyStageChalCount(const Network::ProtoWrapper& wrapper);
    void TocBuyChalCount(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
