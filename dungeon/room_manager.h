#pragma once

#include <memory>
#include <vector>

#include "dungeon/crate.h"
#include "dungeon/room.h"
#include "foundation/singleton.h"
#include "platform/core/delegate.h"

namespace Tessar {

class MapLayer;
struct RoomStyleCo;
namespace Util {
class Timer;
}

// The rooms of the current layer as they stand in the scene: their bodies, doors, enemies and rewards.
class RoomManager : public Singleton<RoomManager> {
public:
    std::shared_ptr<const RoomStyleCo> RoomStyle; // the layer's row; its great style names the template folders
    std::vector<platform::Ref<platform::SceneObject>> doors;
    std::vector<platform::Ref<RoomCheckBox>> checkBoxs; // two at each door
    platform::Ref<Room> curRoom;                        // the one in which the hero is; null outside dungeons

    void SetLayerStyle(std::shared_ptr<const RoomStyleCo> style) { RoomStyle = std::move(style); }
    int LayerStyle() const;

    // ---- a layer is brought into the scene: every room, then the walls

    void CreateDungeonRoom(platform::Ref<Room> room);
    void CreateDungeonWall(MapLayer& layer);
    void ClearCoroutine(); // no crate comes any more
    void ClearCheckBoxes();

    // Templates. `extraParam`: whether a wall has a door, or a layout's number of cells.
    std::string GetElementPath(RoomElement element, int smallStyle, int elementIndex, int extraParam) const;
    std::string GetEventElementPath(int eventType) const;

    // ---- the hero moves on, and fights

    void SetRoom(platform::Ref<Room> room); // he is in it now: its fight may begin
    void SetDoorState(bool closed);         // of all doors
    void CreateEnemies();                   // the next wave of the current room
    void CreateEnemies(const std::vector<platform::Ref<platform::Transform>>& points, const Model::EnemyWaveVo& wave);
    void OpenRoomDoor(); // the current room is cleared

    // A crate grows out of the ground. The action is told of it as soon as it is there.
    void CreateCrate(platform::Vector3 pos, CrateType crateType,
                     platform::Delegate<void(platform::Ref<Crate>)> crateSetAction = {});

    // Its children are the places where enemies appear in the current room. Null when there are none.
    platform::Ref<platform::Transform> GetMonsterTransform(platform::Ref<Room> room) const;
    std::vector<platform::Ref<platform::Transform>> GetMonsterPoints(platform::Ref<Room> room) const;
    // Floor of the current room: least and greatest x, least and greatest z. `wallInclude` keeps clear of the walls.
    platform::Vector4 GetPositionRange(bool wallInclude) const;

private:
    void CreateCheckBox(platform::Ref<Aisle> aisle, platform::Ref<platform::Transform> root);
    platform::Vector3 CratePosition(platform::Transform& monsters) const;
    bool DropRoomCrate(platform::Vector3 pos); // false when no table says which

    platform::Ref<platform::SceneObject> _wallRoot, _checkBoxRoot; // made on first use, in each scene
    std::shared_ptr<Util::Timer> _crateTimer;                      // of the crate that is coming
};

} // namespace Tessar
