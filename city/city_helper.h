#pragma once

#include <string>

#include "dungeon/point.h"
#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace platform {
class BoxCollider;
class SceneObject;
}
namespace Tessar {
struct CityBuildCo;
}

namespace Tessar::OpenCity {

struct AreaBlockVo;

struct CityUtil {
    static int GetBossCount(const AreaBlockVo& block); // bosses that count for the progress
};

struct CityHelper {
    static std::string PrefabPath(const CityBuildCo& build); // "{0}" in the table stands for the city's style
    static float GetWorldProgress();          // the part of its bosses that are beaten, 0 to 1; 0 without a city
    static void ShowWorldProgress(bool show); // on the main screen and the city's map, in the city
    static Direction GetReverseDirection(Direction direction);
    static platform::Ref<platform::BoxCollider> AddBox(platform::Ref<platform::SceneObject> object,
                                                       platform::Vector3 center, platform::Vector3 size);
};

} // namespace Tessar::OpenCity
