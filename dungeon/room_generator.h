#pragma once

#include <memory>
#include <vector>

#include "foundation/singleton.h"
#include "services/dungeon_vo.h"

namespace Tessar {

namespace OpenCity {
struct CopyVo;
}

// Invents the rooms of a layer, in these steps. It doesn't make any yet: layers stay empty.
class RoomGenerator : public Singleton<RoomGenerator> {
public:
    std::shared_ptr<Model::DungeonVo> Dungeon;
    Model::LayerStyleVo LayerStyle;

    void Init(std::shared_ptr<Model::DungeonVo> dungeonVo, const Model::LayerStyleVo& layerStyleVo) {
        Dungeon = std::move(dungeonVo);
        LayerStyle = layerStyleVo;
    }
    void CreateRoomDatas() {}
    void CreateCopyRoomDatas(const OpenCity::CopyVo& /*copyConfig*/, int /*worldDifficulty*/) {} // below the city
    void FixRoomDatasByAffix() {}
    void MapAllRooms() {}
    void ClearAll() { Dungeon = nullptr; }

    // All of them, for the run's current layer.
    void FillLayer(std::shared_ptr<Model::DungeonVo> dungeonVo) {
        Init(dungeonVo, dungeonVo->layerStyles.at(dungeonVo->curLayer->index));
        CreateRoomDatas();
        FixRoomDatasByAffix();
        MapAllRooms();
        ClearAll();
    }
};

} // namespace Tessar
