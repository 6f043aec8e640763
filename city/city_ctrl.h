#pragma once

#include "foundation/singleton.h"

namespace Tessar::Network {
struct ProtoWrapper;
}

namespace Tessar::OpenCity {

// Keeps the server's record of the city up to date.
class CityCtrl : public Singleton<CityCtrl> {
public:
    void TosUpdateCity(); // all of it
    void TocUpdateCity(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar::OpenCity
