#include "dungeon/map_layer.h"

#include "app/data/difficulty_helper.h"

namespace Tessar {

void MapLayer::Init(std::shared_ptr<Model::LayerVo> layerVo, const Model::LayerStyleVo& style, int difficulty) {
    RoomList.clear();
    Data = std::move(layerVo);
    Style = style;
    LevelDifficulty = DifficultyHelper::GetLevelDifficultyCoByDiffAndLevel(difficulty, style.logicStyleId);
}

platform::Ref<Room> MapLayer::GetRoom(int index) const {
    return index >= 0 && index < static_cast<int>(RoomList.size()) ? RoomList[index].get() : nullptr;
}

void MapLayer::ClearAll() { RoomList.clear(); }

} // namespace Tessar
