#include "dungeon/room_manager.h"

namespace Tessar {

platform::Ref<platform::Transform> RoomManager::GetMonsterTransform(platform::Ref<Room> room) const {
    if (!room || !room->transform()) return nullptr;
    auto points = room->transform()->Find("Monster");
    return points ? points : room->transform()->Find("Element/Monster");
}

} // namespace Tessar
