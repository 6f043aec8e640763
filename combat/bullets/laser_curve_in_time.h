#pragma once

#include "combat/bullets/laser_curve.h"

namespace Tessar {

// A single flash that is announced on the ground.
class LaserCurveInTime : public LaserCurve {
public:
    platform::Ref<platform::SceneObject> warningEff; // may be null
    float warningTime = 0;                           // seconds that it shows
    float fireDelay = 0;                             // seconds from its end to the flash

    void CreateBullet() override;
    void StopCreateBullet() override; // an announced shot doesn't come any more
    void OnDisable() override;

    FIELDS_OF(LaserCurveInTime, LaserCurve, warningEff, warningTime, fireDelay)

private:
    platform::Routine Shoot(float warning, float delay);
};

} // namespace Tessar
