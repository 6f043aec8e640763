#pragma once

#include "dungeon/room.h"
#include "foundation/singleton.h"

namespace Tessar {

// The rooms of the current layer.
class RoomManager : public Singleton<RoomManager> {
public:
    platform::Ref<Room> curRoom; // the one in which the hero is; null outside dungeons

    void OpenRoomDoor() {}  // of the current room, which is won. There are no doors yet
    void CreateEnemies() {} // the current room's next wave, if there is one. None come yet

    // Its children are the places where enemies appear. Null when the room has none.
    platform::Ref<platform::Transform> GetMonsterTransform(platform::Ref<Room> room) const;
    // Floor of the current room: least and greatest x, least and greatest z. `wallInclude` keeps clear of the walls.
    platform::Vector4 GetPositionRange(bool wallInclude) const;
};

} // namespace Tessar
