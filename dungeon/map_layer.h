#pragma once

#include <memory>
#include <vector>

#include "dungeon/room.h"
#include "dungeon/wall.h"

namespace Tessar {

struct AffixConfig;
struct LevelDifficultyCo;

// The layer of a dungeon that is being played. It owns its rooms, the doors between them and the walls around them.
class MapLayer : public platform::Tracked {
public:
    MapLayer();
    ~MapLayer() override;

    std::vector<platform::Own<Room>> RoomList;   // in the order in which they are crossed
    std::vector<platform::Own<Aisle>> AisleList; // one for each room after the first
    std::vector<platform::Own<Wall>> WallList;
    std::shared_ptr<Model::LayerVo> Data; // null before the first layer
    Model::LayerStyleVo Style;
    std::shared_ptr<const LevelDifficultyCo> LevelDifficulty;     // or null
    std::vector<std::shared_ptr<const AffixConfig>> AffixConfigs; // that hold here

    platform::Ref<Room> GetRoom(int index) const;                   // null when there is none
    platform::Ref<Wall> GetWall(Point pt, WallDirection dir) const; // likewise

    // A layer is built in these steps.
    void Init(std::shared_ptr<Model::LayerVo> layerVo, const Model::LayerStyleVo& styleVo);
    void FinishMapLayer(); // rooms, doors and walls
    void CreateEntities(); // and their bodies

    void OnEnter();  // its affixes begin for the hero
    void OnExit();   // and end
    void ClearAll(); // the hero leaves, and nothing of it stays

private:
    platform::Own<Room> CreateRoom(const Model::RoomVo& roomVo) const; // null for kinds that are no rooms
    platform::Own<Room> CreateEventRoom(int eventId) const;
    void CreateAisle(Direction dir, platform::Ref<Room> room, platform::Ref<Room> prevRoom, Point doorPt);
    void CreateWall(platform::Ref<Room> room);
    void AttachAisleToWall();
    std::shared_ptr<const LevelDifficultyCo> FindDifficulty() const;
    void AddAffixConfig(const std::vector<int>& ids);
    bool ChangesParts() const; // an affix changes the level of weapon parts
    void Clear();
};

} // namespace Tessar
