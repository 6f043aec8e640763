#pragma once

#include "combat/bullets/bullet_curve_base.h"

namespace Tessar {

struct StoreForceCurveData {
    platform::AssetRef<platform::Template> storeEffect; // at the muzzle, while charging
    float storeTime = 0;           // until it is fully charged; for a flame, until it burns. Seconds, as are all times
    float storeRate = 0;           // share of the whole attack that a full charge adds
    float maxStoreTime = 0;        // the charge ends by itself after so long
    float costCheckTimer = 0;      // a flame is paid for at this interval
    bool bIsMustStoreOver = false; // only a full charge counts for the owner
    bool storeChangeSize = false;  // effect and bullets grow with the charge
    bool storeChangeSpeed = false; // and bullets become slower
    FIELDS(StoreForceCurveData, storeEffect, storeTime, storeRate, maxStoreTime, costCheckTimer, bIsMustStoreOver,
           storeChangeSize, storeChangeSpeed)
};

// Who holds a charge emitter.
struct IStoreForceCurveOwner {
    virtual ~IStoreForceCurveOwner() = default;
    virtual void OnStoreOver(bool canShoot) = 0; // the charge has ended, and whether it counts
    virtual bool NeedCheckEpCost() const = 0;    // it pays for a flame
    virtual int GetOwnerEnergy() const = 0;
    virtual int GetOwnerEpCost() const = 0;      // of one payment
    virtual float GetAttackInterval() const = 0; // seconds
    virtual void CostOnwerEnergy(int value) = 0;
};

// Enemies pay nothing and wait for nothing.
struct EnemyEmptyStoreForceCurveOwner final : platform::Tracked, IStoreForceCurveOwner {
    void OnStoreOver(bool) override {}
    bool NeedCheckEpCost() const override { return false; }
    int GetOwnerEnergy() const override { return 0; }
    int GetOwnerEpCost() const override { return 0; }
    float GetAttackInterval() const override { return 0; }
    void CostOnwerEnergy(int) override {}
};

// An emitter that is held: it charges, or burns, from BeginToStoreForce to ExitToStoreForce.
class StoreForceCurve : public BulletCurveBase {
public:
    StoreForceCurveData storeCurveData;
    BulletCurveData bulletCurveData_;
    platform::Ref<platform::Transform> firePoint;
    float storingTime = 0; // seconds held
    bool isStoringForce = false;
    bool isStoringForceSuccess = false;                              // the latest charge was full
    platform::Ref<platform::Transform> bulletEulerbase, bulletPoint; // direction and place of what is shot
    platform::Ref<IStoreForceCurveOwner> owner;                      // may be null

    void InitBulletCurve(platform::Ref<platform::Transform> eulerBase, platform::Ref<platform::Transform> firePoint,
                         bool isPlayer, float fireOff, bool shootOnce) override;
    void SetOwner(platform::Ref<IStoreForceCurveOwner> weapon) { owner = weapon; }
    virtual void BeginToStoreForce() {}
    virtual void ExitToStoreForce() {}

    FIELDS_OF(StoreForceCurve, BulletCurveBase, storeCurveData, bulletCurveData_)
};

} // namespace Tessar
