#pragma once

#include "dungeon/dungeon_helper.h"
#include "net/proto/records_generated.h"

namespace Tessar {

// A run through a dungeon. Its first layer has these rooms in a row to the right, of one cell each.
inline std::shared_ptr<Model::DungeonVo> MakeRun(std::vector<Model::LayerStyleVo> styles,
                                                 const std::vector<RoomStyle>& rooms = {}, int difficulty = 1,
                                                 Proto::DungeonTypePo type = Proto::DungeonTypePo::Train) {
    auto run = DungeonHelper::CreateDungeonVo(std::move(styles), difficulty, type, {}, 0);
    run->curLayer = std::make_shared<Model::LayerVo>();
    for (auto kind : rooms) {
        auto room = std::make_shared<Model::RoomVo>();
        room->index = static_cast<int>(run->curLayer->rooms.size());
        room->type = kind;
        room->sizeX = room->sizeY = room->elementId = room->floorId = room->wallId = 1;
        room->smallStyle = run->layerStyles[0].smallStyle;
        room->pt = room->doorPt = {room->index, 0};
        if (room->index > 0) room->direction = Direction::Right;
        run->curLayer->rooms.push_back(room);
    }
    return run;
}

} // namespace Tessar
