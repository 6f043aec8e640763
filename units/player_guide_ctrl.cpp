/*
 * Keeps an arrow under the hero turned toward where he should go next: the hall's globe while he
 * has not travelled, otherwise the door held in the current room's PostAisle. ShowGuideArrow
 * creates the arrow on first use and switches it on or off. DoUpdate aims it again each frame, but
 * decides its visibility only in the hall; elsewhere the last ShowGuideArrow call stands.
 */
#include "units/player_guide_ctrl.h"

#include "app/game_context.h"
#include "app/resource_manager.h"
#include "app/scene_main.h"
#include "city/city_area_block_manager.h"
#include "dungeon/room_manager.h"
#include "hall/hall.h"
#include "units/player.h"

namespace Tessar {

void PlayerGuideCtrl::ShowGuideArrow(bool show) {
    if (show && !_arrow)
        _arrow = ResourceManager::Instance().Instantiate("Prefabs/Effect/GuideArrow.prefab", _owner->transform());
    if (_arrow) _arrow->SetActive(show);
}

// Who never did is led from the hall to the globe.
static bool HasTravelled() {
    return GameContext::worldDifficulty > 0 || OpenCity::CityAreaBlockManager::Instance().Data;
}

void PlayerGuideCtrl::DoUpdate() {
    auto& hall = SceneMain::Instance().Hall;
    auto globe = hall && hall->transform() && !HasTravelled() ? hall->transform()->Find("NewCity") : nullptr;
    if (hall) ShowGuideArrow(globe && _owner->UnitModel->activeSelf());
    if (!_arrow || !_arrow->activeSelf()) return;
    if (globe) return _arrow->transform()->LookAt({globe->position().x, 0, globe->position().z});
    if (!RoomManager::Exists()) return;
    auto room = RoomManager::Instance().curRoom;
    auto* door = room ? room->PostAisle.get() : nullptr;
    if (!door) return;

    constexpr float Cell = RoomConst::RoomSize, Beyond = 1; // world units
    float x = static_cast<float>(door->pt.x), z = static_cast<float>(door->pt.y);
    // The target is the middle of the door's side, one unit past the cell's edge. A door at (2, 3)
    // facing Down gives x = 2.5 cells and z = 3 cells minus 1.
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
