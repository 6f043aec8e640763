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
    void TosRefreshChalCount(); // how many are left
    void TocRefreshChalCount(const Network::ProtoWrapper& wrapper);

    // A run of boss training. It begins before the answer comes; whom the server refuses is led back.
    void TosEnter(); // it begins, with its rooms
    void TocEnter(const Network::ProtoWrapper& wrapper);
    void TosEnterRoom(int roomIndex); // a crate brings its reward
    void TocEnterRoom(const Network::ProtoWrapper& wrapper);
    void TosComplateRoom(int roomIndex); // its bosses are dead
    void TocComplateRoom(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
