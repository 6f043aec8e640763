#pragma once
// What an attack of a weapon does. All but the melee and summoning kinds strike when the hero lacks energy.

#include "combat/bullets/store_force_curve.h"
#include "combat/weapons/weapon_base.h"

namespace Tessar {

class LaserCurve;
class LightningCurve;

class WeaponInGun : public WeaponBase {
public:
    void SetWeaponTransform() override;
    void SendDemage() override;
    FIELDS_OF(WeaponInGun, WeaponBase)
};

// Strikes, and may throw something, too.
class WeaponInClose : public WeaponBase {
public:
    void SetWeaponOwner(platform::Ref<Player> player) override;
    void SetWeaponTransform() override;
    void SendDemage() override;
    void SetEffectFlag(bool flag) override;
    virtual void CheckDamage();
    void OnCreate() override;
    FIELDS_OF(WeaponInClose, WeaponBase)

private:
    platform::Vector3 _effectPosition{0}; // where the effect belongs on the blade
    platform::Quaternion _effectRotation{};
};

// A beam while fire is held, or a flash for each attack.
class WeaponInLaser : public WeaponBase {
public:
    void SetWeaponTransform() override;
    void SendDemage() override;
    void BeginToStoreForce() override;
    void ExitToStoreForce() override;
    void OnDisactive() override;
    FIELDS_OF(WeaponInLaser, WeaponBase)

private:
    platform::Ref<LaserCurve> layerCurve_;
};

// Lightning between enemies while fire is held.
class WeaponInLightning : public WeaponBase {
public:
    void SetWeaponTransform() override;
    void SendDemage() override;
    void BeginToStoreForce() override;
    void ExitToStoreForce() override;
    void OnDisactive() override;
    FIELDS_OF(WeaponInLightning, WeaponBase)

private:
    platform::Ref<LightningCurve> _lightningCurve;
};

// Charges while fire is held and shoots when it is let go.
class WeaponInStoreForce : public WeaponBase, public IStoreForceCurveOwner {
public:
    float _stayForceTimer = 0; // seconds that the hero keeps his pose after a charge that came to nothing

    void SetWeaponTransform() override;
    void SendDemage() override;
    void BeginToStoreForce() override;
    void ExitToStoreForce() override;
    void OnDisactive() override;

    void OnStoreOver(bool canShoot) override;
    bool NeedCheckEpCost() const override { return true; }
    int GetOwnerEnergy() const override;
    int GetOwnerEpCost() const override;
    float GetAttackInterval() const override;
    void CostOnwerEnergy(int value) override;
    FIELDS_OF(WeaponInStoreForce, WeaponBase, _stayForceTimer)

private:
    platform::Routine EndPose();

    platform::Ref<StoreForceCurve> storeForceCurve_;
    bool _isStoringForcing = false;
};

// Its pet fights while it is on the back. In hand it strikes.
class WeaponInSummon : public WeaponBase {
public:
    int petId = 0;
    int _summonIndex = 0; // that the pet is known by

    void SetWeaponOwner(platform::Ref<Player> player) override;
    void SetWeaponTransform() override;
    void SetWeaponBackTransform() override;
    void SendDemage() override;
    FIELDS_OF(WeaponInSummon, WeaponBase, petId, _summonIndex)

private:
    void DismissPets();
};

} // namespace Tessar
