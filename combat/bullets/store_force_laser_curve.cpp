#include "combat/bullets/store_force_laser_curve.h"

#include "platform/core/time.h"

namespace Tessar {

void StoreForceLaserCurve::StartStoreForce() {
    CreateLaserLine();
    SetBulletRotation(firePoint, transform());
    if (warningEff) ShowWarning(*warningEff);
    _laserTime = 0;
    _state = StoreForceLaserState::Warning;
}

void StoreForceLaserCurve::ExitStoreForce() {
    if (warningEff) warningEff->SetActive(false);
    _laserTime = 0;
    _state = StoreForceLaserState::WaitReady;
}

void StoreForceLaserCurve::ReadyFire() {
    if (LaserWaitComplete) LaserWaitComplete();
    _laserTime = 0;
    _state = StoreForceLaserState::Fire;
}

void StoreForceLaserCurve::LaserFireEnd() {
    HideLaserLine();
    if (LaserComplete) LaserComplete();
    _laserTime = 0;
    _state = StoreForceLaserState::None;
    Finish();
}

void StoreForceLaserCurve::CreateBullet() { _state = StoreForceLaserState::Fire; }

void StoreForceLaserCurve::OnFrame() {
    if (_state == StoreForceLaserState::None) return;
    _laserTime += platform::time::Delta();
    switch (_state) {
    case StoreForceLaserState::Warning:
        if (_laserTime < laserCurveData.laserStoreTime) return;
        ExitStoreForce();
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
    _state = StoreForceLaserState::None;
}

} // namespace Tessar

RECORD(Tessar::StoreForceLaserCurve)
