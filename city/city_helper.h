#pragma once

#include <optional>
#include <string>

#include "city/pt.h"
#include "dungeon/point.h"
#include "platform/core/math.h"
#include "platform/core/ref.h"

namespace platform {
class BoxCollider;
class SceneObject;
} // namespace platform
namespace Tessar {
struct CityBuildCo;
}

namespace Tessar::OpenCity {

struct AreaBlockVo;
struct GridVo;

struct CityUtil {
    static bool HasBoss(const GridVo& grid);      // there is or was one that counts for the progress
    static bool IsBossBeaten(const GridVo& grid); // there was one
    static int GetBossCount(const AreaBlockVo& block);
    // The cell where the way to the block's final boss opens, now that `won` is the last one to be won. Nothing while
    // other bosses live, and once the way is open. The server decides it by the same rule.
    static std::optional<Pt> WayToFinalBoss(const AreaBlockVo& block, Pt won);
};

struct CityHelper {
    // "{0}" in the table stands for the city's style, "{1}" for the look that neighbours at that cell don't share.
    static std::string PrefabPath(const CityBuildCo& build, Pt pt = {});
    static std::string PathInStyle(const std::string& path, int number = 0);
    static float GetWorldProgress();          // the part of its bosses that are beaten, 0 to 1; 0 without a city
    static void ShowWorldProgress(bool show); // on the main screen and the city's map, in the city
    static Direction GetReverseDirection(Direction direction);
    static platform::Ref<platform::BoxCollider> AddBox(platform::Ref<platform::SceneObject> object,
                                                       platform::Vector3 center, platform::Vector3 size);
};

} // namespace Tessar::OpenCity
