#pragma once

#include "combat/bullets/laser_curve.h"
#include "platform/core/delegate.h"

namespace Tessar {

enum class StoreForceLaserState { None, Warning, WaitReady, Fire };

// An enemy's beam: a warning, a pause, then it burns for a while.
class StoreForceLaserCurve : public LaserCurve {
public:
    platform::Ref<platform::SceneObject> warningEff; // on the ground; may be null
    float fireDelay = 0;                             // seconds between warning and fire
    float laserDuration = 0;                         // seconds that it burns
    bool warningRotate = false;                      // its owner goes on turning to the target meanwhile,
    bool fireRotate = false;                         // and while it burns
    platform::Action LaserWaitComplete;              // the fire starts
    platform::Action LaserComplete;                  // and has ended

    void StartStoreForce();
    void ExitStoreForce(); // the warning ends
    void ReadyFire();
    void LaserFireEnd();
    void CreateBullet() override; // the beams that show already burn at once; without any it fires nothing
    void OnFrame() override;
    void OnDisable() override;

    FIELDS_OF(StoreForceLaserCurve, LaserCurve, warningEff, fireDelay, laserDuration, warningRotate, fireRotate)

private:
    void Enter(StoreForceLaserState state);

    float _laserTime = 0; // seconds in the present state
    StoreForceLaserState _state = StoreForceLaserState::None;
};

} // namespace Tessar
