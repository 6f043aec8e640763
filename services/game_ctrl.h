#pragma once

#include "foundation/singleton.h"

namespace Tessar {

namespace Network {
struct ProtoWrapper;
}

// What the server tells of its own accord.
class GameCtrl : public Singleton<GameCtrl> {
public:
    void Init(); // from now on it is heard
    void TocKickOff(const Network::ProtoWrapper& wrapper);
    void TocUpdatePlayerAttr(const Network::ProtoWrapper& wrapper);
    void TocBroadcastTip(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
