#pragma once

#include "combat/bullets/bullet_group.h"

namespace Tessar {

// Has no bullets of its own: it stands where it was set and makes an emitter there, which fires once.
class NewCurveGroup : public BulletGroup {
public:
    platform::Ref<platform::Transform> FirePoint;
    platform::AssetRef<platform::Template> bulletCurve; // the emitter
    float fireDelay = 0;                                // seconds until it is made
    float firePointLifetime = 3;                        // seconds until the group goes; the emitter may stay longer
    float timer = 0;                                    // seconds since the launch
    bool bulletFired = false;

    void StartMove() override;
    void DoFixedUpdate() override;

    FIELDS_OF(NewCurveGroup, BulletGroup, FirePoint, bulletCurve, fireDelay, firePointLifetime)

private:
    void CreateBulletCurve();
};

} // namespace Tessar
