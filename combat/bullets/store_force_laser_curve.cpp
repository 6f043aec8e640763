#include "combat/bullets/store_force_laser_curve.h"

#include "combat/bullets/laser_line.h"
#include "platform/core/time.h"

namespace Tessar {

void StoreForceLaserCurve::StartStoreForce() {
    CreateLaserLine();
    SetBulletRotation(firePoint, transform());
    if (warningEff) {
        auto marker = warningEff->transform();
        marker->SetPosition({marker->position().x, 0.1f, marker->position().z});
        warningEff->SetActive(true);
        SetBulletRotation(marker, transform());
    }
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
        else UpdateFire();
    }
}

void StoreForceLaserCurve::OnDisable() {
    LaserCurve::OnDisable();
    if (warningEff) warningEff->SetActive(false);
    _state = StoreForceLaserState::None;
}

void StoreForceLaserCurve::UpdateFire() {
    if (laserLineList.empty()) return;
    PlayLoop();
    for (size_t i = 0; i < laserLineList.size(); ++i)
        if (auto& line = *laserLineList[i]; line.root && line.root->activeSelf()) line.CreateLine(false);
}

} // namespace Tessar

RECORD(Tessar::StoreForceLaserCurve)
