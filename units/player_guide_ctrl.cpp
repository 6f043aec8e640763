#include "units/player_guide_ctrl.h"

#include "app/resource_manager.h"
#include "dungeon/room_manager.h"
#include "units/player.h"

namespace Tessar {

void PlayerGuideCtrl::ShowGuideArrow(bool show) {
    if (show && !_arrow)
        _arrow = ResourceManager::Instance().Instantiate("Prefabs/Effect/GuideArrow.prefab", _owner->transform());
    if (_arrow) _arrow->SetActive(show);
}

void PlayerGuideCtrl::DoUpdate() {
    if (!_arrow || !_arrow->activeSelf() || !RoomManager::Exists()) return;
    auto room = RoomManager::Instance().curRoom;
    auto* door = room ? room->PostAisle.get() : nullptr;
    if (!door) return;

    constexpr float Cell = RoomConst::RoomSize, Beyond = 1; // world units
    float x = static_cast<float>(door->pt.x), z = static_cast<float>(door->pt.y);
    if (door->dir == Direction::Up || door->dir == Direction::Down) {
        x = (x + 0.5f) * Cell;
        z = z * Cell + (door->dir == Direction::Down ? -Beyond : Beyond);
    } else {
        x = x * Cell + (door->dir == Direction::Left ? -Beyond : Beyond);
        z = (z + 0.5f) * Cell;
    }
    _arrow->transform()->LookAt({x, 0, z});
}

} // namespace Tessar
