#pragma once

#include <memory>
#include <vector>

#include "dungeon/room.h"
#include "services/dungeon_vo.h"

namespace Tessar {

struct AffixConfig;
struct LevelDifficultyCo;

// The layer of a dungeon that is being played. Its rooms aren't built yet.
class MapLayer : public platform::Tracked {
public:
    std::vector<platform::Own<Room>> RoomList; // in the order in which they are crossed
    std::shared_ptr<Model::LayerVo> Data;      // null before the first layer
    std::shared_ptr<const LevelDifficultyCo> LevelDifficulty; // or null
    Model::LayerStyleVo Style;
    std::vector<std::shared_ptr<const AffixConfig>> AffixConfigs; // of the layer, for the hero or his enemies

    void Init(std::shared_ptr<Model::LayerVo> layerVo, const Model::LayerStyleVo& style, int difficulty);
    platform::Ref<Room> GetRoom(int index) const; // null when there is none
    void CreateEntities() {}
    void OnEnter() {}                          // its affixes begin
    void OnExit() {}                           // and end
    void ClearAll();
};

} // namespace Tessar
