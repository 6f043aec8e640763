#pragma once

#include <flatbuffers/flatbuffer_builder.h>

namespace Tessar {

namespace Model {
struct DungeonVo;
} // namespace Model

namespace Proto {
struct DungeonPo;
} // namespace Proto

struct RoomProtoConverter {
    static flatbuffers::Offset<Proto::DungeonPo> ToDungeonPo(flatbuffers::FlatBufferBuilder& builder,
                                                             const Model::DungeonVo& dungeonVo);
    // Fills a run that has a current layer. A record without what a run needs is logged, and changes nothing.
    static bool ToDungeonVo(const Proto::DungeonPo& dungeonPo, Model::DungeonVo& dungeonVo);
};

} // namespace Tessar
