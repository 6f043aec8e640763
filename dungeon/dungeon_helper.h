#pragma once

#include <memory>
#include <vector>

#include "services/dungeon_vo.h"

namespace Tessar {

namespace OpenCity {
struct CopyVo;
}

struct RoomHelper {
    // A layer for each RoomStyle row, with a look drawn from those of the row.
    static std::vector<Model::LayerStyleVo> GenLayerStyles(const std::vector<int>& logicStyleIds);
};

struct DungeonHelper {
    // The record of a new run, still without a layer.
    static std::shared_ptr<Model::DungeonVo> CreateDungeonVo(std::vector<Model::LayerStyleVo> styles, int difficulty,
                                                             Proto::DungeonTypePo type, std::vector<int> affixIds, int playMode);
    static Model::LayerStyleVo GenCopyStyle(int smallStyle, const OpenCity::CopyVo& copyConfig); // below the city
};

} // namespace Tessar
