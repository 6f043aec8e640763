/*
 * Waits out a delay, then fires a separate emitter from a copy placed at FirePoint, and later
 * despawns. StartMove fires straight away if there is no delay; otherwise DoFixedUpdate counts up
 * to it. bulletFired is set before the emitter is looked for, so a missing one is tried once and
 * the group still goes.
 */
#include "combat/bullets/new_curve_group.h"

#include "combat/bullets/store_force_laser_curve.h"
#include "platform/assets/template.h"
#include "units/unit.h"

namespace Tessar {

void NewCurveGroup::StartMove() {
    timer = 0;
    bulletFired = false;
    if (fireDelay <= 0) CreateBulletCurve();
}

void NewCurveGroup::DoFixedUpdate() {
    timer += Step();
    if (!bulletFired && timer >= fireDelay) CreateBulletCurve();
    // The lifetime counts from the launch, not from the shot: with a delay of 1 and a lifetime of
    // 3, the group goes 2 seconds after firing.
    if (bulletFired && timer >= firePointLifetime) OnDespwan();
}

void NewCurveGroup::CreateBulletCurve() {
    bulletFired = true;
    if (!bulletCurve || !FirePoint) return;
    auto copy = platform::SceneObject::Instantiate(bulletCurve->object(), FirePoint->position(), FirePoint->rotation());
    auto curve = copy->GetComponent<BulletCurveBase>();
    if (!curve) return copy->Destroy();
    curve->source = source;
    // Its own places: later salvos must not leave from a group that is back in its pool.
    auto stand = platform::SceneObject::Create("Stand", copy->transform())->transform();
    stand->SetPosition(transform()->position());
    stand->SetRotation(transform()->rotation());
    curve->InitBulletCurve(stand, copy->transform(), bulletGroupData_.isPlayerBullet, 0, true);
    curve->target = target;
    curve->targetPos = targetPos;
    if (auto laser = platform::RefCast<StoreForceLaserCurve>(curve)) laser->StartStoreForce();
    else curve->CreateBullet();
}

} // namespace Tessar

RECORD(Tessar::NewCurveGroup)
