#pragma once

#include <memory>
#include <vector>

#include "services/dungeon_vo.h"

namespace Tessar {

struct RoomStructCo;
namespace OpenCity {
struct CopyVo;
}

struct RoomHelper {
    static constexpr int LayerLoop = 3; // layers that share one look

    // Whoever skipped the tutorial is taught by the robots of his first training, until its first layer is over.
    static bool IsTeaching();
    static void EndTeaching();
    static constexpr int RollLesson = 14, FireLesson = 15; // the layouts that only these rooms have

    // A layer for each RoomStyle row, with a look drawn from those of the row.
    static std::vector<Model::LayerStyleVo> GenLayerStyles(const std::vector<int>& logicStyleIds);
    static std::shared_ptr<const RoomStructCo> GetRoomStruct(int greatStyle, int smallStyle); // or null
    static int Pick(const std::vector<int>& ids); // one of them, 1 when there are none
};

struct DungeonHelper {
    // The record of a new run, still without a layer.
    static std::shared_ptr<Model::DungeonVo> CreateDungeonVo(std::vector<Model::LayerStyleVo> styles, int difficulty,
                                                             Proto::DungeonTypePo type, std::vector<int> affixIds,
                                                             int playMode);
    // A training run with these RoomStyles for its layers, and the rooms of the layer where it begins. Null, and
    // logged, when there is no such layer.
    static std::shared_ptr<Model::DungeonVo> CreateTraining(const std::vector<int>& logicStyleIds, int difficulty,
                                                            int layer = 0);
    // A run below the city, with its rooms.
    static std::shared_ptr<Model::DungeonVo> CreateCopy(int smallStyle, const OpenCity::CopyVo& copyConfig,
                                                        int difficulty, std::vector<int> affixIds);
    static Model::LayerStyleVo GenCopyStyle(int smallStyle, const OpenCity::CopyVo& copyConfig);
    static void CompleteDungeon(); // the one below the city is won: the city learns of it
};

} // namespace Tessar
