#pragma once

#include <vector>

#include "city/pt.h"
#include "foundation/singleton.h"

namespace Tessar::Network {
struct ProtoWrapper;
}

namespace Tessar::OpenCity {

// Keeps the server's record of the city up to date. Nothing here waits for an answer, and what the server refuses stays
// as it is here.
class CityCtrl : public Singleton<CityCtrl> {
public:
    void TosUpdateCity(); // all of it
    void TocUpdateCity(const Network::ProtoWrapper& wrapper);
    void TosEnterNextGrid(platform::Vector3 playerPos, int curAreaId); // the hero has come to another cell
    void TocEnterNextGrid(const Network::ProtoWrapper& wrapper);
    void TosCompleteGrid(int areaId, const std::vector<Pt>& pts); // these cells are won
    void TocCompleteGrid(const Network::ProtoWrapper& wrapper);
    void TosCompleteCityStep(); // the whole city is
    void TocCompleteCityStep(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar::OpenCity
