#include "dungeon/room_manager.h"

namespace Tessar {

platform::Ref<platform::Transform> RoomManager::GetMonsterTransform(platform::Ref<Room> room) const {
    if (!room || !room->transform()) return nullptr;
    auto points = room->transform()->Find("Monster");
    return points ? points : room->transform()->Find("Element/Monster");
}

platform::Vector4 RoomManager::GetPositionRange(bool wallInclude) const {
    constexpr float cell = Room::CellSize;
    float inwards = wallInclude ? 0.5f : 0;
    return {curRoom->pt.x * cell + inwards, (curRoom->pt.x + curRoom->SizeX) * cell - inwards,
            curRoom->pt.y * cell + inwards, (curRoom->pt.y + curRoom->SizeY) * cell - inwards};
}

} // namespace Tessar
