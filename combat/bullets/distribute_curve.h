#pragma once

#include "combat/bullets/bullet_curve_base.h"
#include "foundation/game_const.h"

namespace Tessar {

struct DistributeCurveData {
    int bulletGroupId = 0;
    RangeIntArea bulletNum;   // groups in each shot, without the upper end
    float bulletInterval = 0; // seconds after each; 0 drops all at once
    BulletGroupData bulletGroupData;
    FIELDS(DistributeCurveData, bulletGroupId, bulletNum, bulletInterval, bulletGroupData)
};

// Drops bullet groups onto places where enemies appear, the first one next to the hero.
class DistributeCurve : public BulletCurveBase {
public:
    DistributeCurveData bulletCurveData_;

    void InitBulletCurve(platform::Ref<platform::Transform> eulerBase, platform::Ref<platform::Transform> firePoint,
                         bool isPlayer, float fireOff, bool shootOnce) override;
    void CreateBullet() override;

    FIELDS_OF(DistributeCurve, BulletCurveBase, bulletCurveData_)

private:
    platform::Routine SpwanBullet();
    void SpwanBulletSync(size_t index);
    void ChoosePoints(std::vector<platform::Ref<platform::Transform>> candidates);

    std::vector<platform::Ref<platform::Transform>> _bornTrans; // the chosen ones, in order
};

} // namespace Tessar
