#pragma once

#include <memory>
#include <vector>

#include "dungeon/room.h"

namespace Tessar {

struct LevelDifficultyCo;
namespace Model {
struct LayerStyleVo;
struct LayerVo;
}

// The layer of a dungeon that is being played. Its rooms aren't built yet.
class MapLayer : public platform::Tracked {
public:
    std::vector<platform::Own<Room>> RoomList; // in the order in which they are crossed
    std::shared_ptr<Model::LayerVo> Data;      // null before the first layer
    std::shared_ptr<const LevelDifficultyCo> LevelDifficulty; // or null

    void Init(std::shared_ptr<Model::LayerVo> layerVo, const Model::LayerStyleVo& style, int difficulty);
    platform::Ref<Room> GetRoom(int index) const; // null when there is none
    void CreateEntities() {}
    void OnEnter() {}                          // its affixes begin
    void OnExit() {}                           // and end
    void ClearAll();
};

} // namespace Tessar
