/*
 * Readies what charging and burning emitters share: it attaches to the muzzle, clears the charge
 * flags and picks muzzle or centre as the place shots leave from, while their direction comes from
 * eulerBase and storingTime is left as it was.
 */
#include "combat/bullets/store_force_curve.h"

#include "units/unit.h"

namespace Tessar {

using platform::Ref;
using platform::Transform;

void StoreForceCurve::InitBulletCurve(Ref<Transform> eulerBase, Ref<Transform> newFirePoint, bool isPlayer,
                                      float fireOff, bool once) {
    BulletCurveBase::InitBulletCurve(eulerBase, newFirePoint, isPlayer, fireOff, once);
    firePoint = newFirePoint;
    AttachTo(firePoint);
    isStoringForce = isStoringForceSuccess = false;
    bulletEulerbase = eulerBase;
    bulletPoint = bulletCurveData_.bulletGroupData.isShootFromCenter ? eulerBase : firePoint;
    bulletCurveData_.bulletGroupData.isPlayerBullet = isPlayer;
}

} // namespace Tessar

RECORD(Tessar::StoreForceCurveData)
RECORD(Tessar::StoreForceCurve)
