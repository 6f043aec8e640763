#pragma once

#include <memory>

#include "foundation/singleton.h"

namespace Tessar {

namespace Model {
struct DungeonVo;
}
namespace Network {
struct ProtoWrapper;
}

// Keeps the run's record, here and on the server.
class RoomCtrl : public Singleton<RoomCtrl> {
public:
    std::shared_ptr<Model::DungeonVo> Data; // of the latest run; null before the first

    void TosUpdateCopy(const Model::DungeonVo& dungeonVo); // all of it
    void TocUpdateCopy(const Network::ProtoWrapper& wrapper);
    void TosCompleteRoom(int difficulty, int layerIndex, int roomIndex);
    void TocCompleteRoom(const Network::ProtoWrapper& wrapper);
};

} // namespace Tessar
