#include "dungeon/position_util.h"

#include "app/game_context.h"
#include "dungeon/room_manager.h"
#include "platform/core/random.h"

namespace Tessar::utils {

namespace {

float Offset() { return (platform::random::Range(0, 2) ? 2.0f : -2.0f) * platform::random::Value(); }

float Mirror(float value, float min, float max) { return value < min ? 2 * min - value : value > max ? 2 * max - value : value; }

} // namespace

platform::Vector3 PositionUtil::GetRandomNearPos(platform::Vector3 target) {
    target.x += Offset();
    target.z += Offset();
    if (GameContext::curScene == SceneType::Copy && RoomManager::Exists() && RoomManager::Instance().curRoom) {
        auto range = RoomManager::Instance().GetPositionRange(true);
        target.x = Mirror(target.x, range.x, range.y);
        target.z = Mirror(target.z, range.z, range.w);
    }
    return target;
}

} // namespace Tessar::utils
