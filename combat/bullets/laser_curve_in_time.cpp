/*
 * Announces a flash before firing it: CreateBullet aims the emitter, shows the marker if there is
 * one, and starts a routine that waits and then calls CreateOnceLaser, unless StopCreateBullet or
 * switching off ends it first.
 */
#include "combat/bullets/laser_curve_in_time.h"

namespace Tessar {

void LaserCurveInTime::CreateBullet() {
    // This comes first because it may replace firePoint, which is turned next.
    StandAlone();
    SetBulletRotation(firePoint, transform());
    bool warns = warningEff && warningTime > 0;
    if (warns) ShowWarning(*warningEff);
    StartRoutine(Shoot(warns ? warningTime : 0, fireDelay));
}

void LaserCurveInTime::StopCreateBullet() {
    StopAllRoutines();
    if (warningEff) warningEff->SetActive(false);
}

void LaserCurveInTime::OnDisable() {
    LaserCurve::OnDisable();
    StopCreateBullet();
}

platform::Routine LaserCurveInTime::Shoot(float warning, float delay) {
    if (warning > 0) {
        co_await platform::Seconds{warning};
        // Asked again, as the marker may have gone during the wait.
        if (warningEff) warningEff->SetActive(false);
    }
    if (delay > 0) co_await platform::Seconds{delay};
    CreateOnceLaser();
}

} // namespace Tessar

RECORD(Tessar::LaserCurveInTime)
