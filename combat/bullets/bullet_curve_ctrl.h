#pragma once

#include <string_view>
#include <unordered_map>

#include "combat/bullets/bullet_curve_base.h"

namespace platform {
struct Template;
}

namespace Tessar {

// The emitters of a unit that shoots from several places. Each is made once for its parent and template.
class BulletCurveCtrl {
public:
    using Place = platform::Ref<platform::Transform>;

    explicit BulletCurveCtrl(platform::Ref<Unit> owner) : Owner(owner) {}
    void Init() { _curvesMap.clear(); }

    platform::Ref<Unit> Owner; // shoots with all of them

    // The number in "BulletCurve_12"; -1 when there is none.
    static int TryGetBulletCurveId(std::string_view name);

    // Null when there is none, or none any more.
    platform::Ref<BulletCurveBase> GetBulletCurve(Place parent, int id) const;
    platform::Ref<BulletCurveBase> GetBulletCurve(const platform::Template& curvePrefab, Place parent) const;

    void AddBulletCurve(Place parent, int id, platform::Ref<BulletCurveBase> curve);
    // These make it, unless it is there. Without a `firePoint` it shoots from where it is itself.
    void AddBulletCurve(const platform::Template& curvePrefab, Place parent, Place firePoint, bool isPlayer);
    void AddBulletCurve(int id, Place parent, Place firePoint, bool isPlayer);

    void StopAllBullet();

private:
    void Bind(platform::Ref<BulletCurveBase> curve, Place parent, int id, Place firePoint, bool isPlayer);

    // By parent, then template.
    std::unordered_map<uint64_t, std::unordered_map<int, platform::Ref<BulletCurveBase>>> _curvesMap;
};

} // namespace Tessar
