/*
 * Steps a beam through warning, pause and burning on one clock, which Enter sets back to zero at
 * each change of state. StartStoreForce begins with the warning, CreateBullet goes straight to
 * burning, and OnFrame moves either one on. When the burn ends the beams are hidden, LaserComplete
 * is told and Finish is called.
 */
#include "combat/bullets/store_force_laser_curve.h"

#include "platform/core/time.h"

namespace Tessar {

void StoreForceLaserCurve::Enter(StoreForceLaserState state) {
    _state = state;
    _laserTime = 0;
}

void StoreForceLaserCurve::StartStoreForce() {
    CreateLaserLine();
    SetBulletRotation(firePoint, transform());
    if (warningEff) ShowWarning(*warningEff);
    Enter(StoreForceLaserState::Warning);
}

void StoreForceLaserCurve::ExitStoreForce() {
    if (warningEff) warningEff->SetActive(false);
    Enter(StoreForceLaserState::WaitReady);
}

void StoreForceLaserCurve::ReadyFire() {
    if (LaserWaitComplete) LaserWaitComplete();
    Enter(StoreForceLaserState::Fire);
}

void StoreForceLaserCurve::LaserFireEnd() {
    HideLaserLine();
    // Runs while the state is still Fire, and the next line sets None whatever the callback
    // entered.
    if (LaserComplete) LaserComplete();
    Enter(StoreForceLaserState::None);
    Finish();
}

void StoreForceLaserCurve::CreateBullet() { Enter(StoreForceLaserState::Fire); }

void StoreForceLaserCurve::OnFrame() {
    if (_state == StoreForceLaserState::None) return;
    _laserTime += platform::time::Delta();
    switch (_state) {
    case StoreForceLaserState::Warning:
        if (_laserTime < laserCurveData.laserStoreTime) return;
        ExitStoreForce();
        // Without a delay the fire starts in this same frame, replacing the WaitReady just
        // entered.
        if (fireDelay <= 0) ReadyFire();
        break;
    case StoreForceLaserState::WaitReady:
        if (_laserTime >= fireDelay) ReadyFire();
        break;
    default:
        if (_laserTime >= laserDuration) LaserFireEnd();
        else if (!laserLineList.empty()) HoldBeams();
    }
}

void StoreForceLaserCurve::OnDisable() {
    LaserCurve::OnDisable();
    if (warningEff) warningEff->SetActive(false);
    Enter(StoreForceLaserState::None);
}

} // namespace Tessar

RECORD(Tessar::StoreForceLaserCurve)
