#pragma once

#include "combat/bullets/bullet_curve_base.h"

namespace Tessar {

// Shoots volleys: salvos of bullet groups, spread like a fan.
class BulletCurve : public BulletCurveBase {
public:
    BulletCurveData bulletCurveData_;
    platform::Ref<platform::Transform> bulletEulerbase; // gives the direction
    platform::Ref<platform::Transform> bulletPoint;     // and the place
    int bulletGroupIndex = 0;                           // of the next group in its salvo

    void InitBulletCurve(platform::Ref<platform::Transform> eulerBase, platform::Ref<platform::Transform> firePoint,
                         bool isPlayer, float fireOff, bool shootOnce) override;
    void CreateBullet() override;
    void StopCreateBullet() override;

    platform::Routine SpwanCurveBullet(int bulletTime, int bulletNum); // salvos, and groups in each
    void SpwanBulletSync(int bulletNum, uint32_t attackId);            // one group

    FIELDS_OF(BulletCurve, BulletCurveBase, bulletCurveData_)

private:
    platform::RoutineId createBulletCoroutine = 0; // the latest
};

} // namespace Tessar
