#include "dungeon/position_util.h"

#include <algorithm>

#include "app/game_context.h"
#include "dungeon/room_manager.h"
#include "platform/core/random.h"

namespace Tessar::utils {

platform::Vector3 PositionUtil::KeepInRoom(platform::Vector3 place) {
    bool inDungeon = GameContext::curScene == SceneType::Copy && RoomManager::Exists();
    if (!inDungeon || !RoomManager::Instance().curRoom) return place;
    auto range = RoomManager::Instance().GetPositionRange(true);
    auto bounce = [](float value, float min, float max) {
        return std::clamp(value < min ? 2 * min - value : value > max ? 2 * max - value : value, min, max);
    };
    return {bounce(place.x, range.x, range.y), place.y, bounce(place.z, range.z, range.w)};
}

platform::Vector3 PositionUtil::GetRandomNearPos(platform::Vector3 target) {
    target.x += platform::random::Range(-2.0f, 2.0f);
    target.z += platform::random::Range(-2.0f, 2.0f);
    return KeepInRoom(target);
}

} // namespace Tessar::utils
