#pragma once

#include "combat/bullets/bullet_curve_base.h"

namespace Tessar {

class LightningLine;

struct LightningCurveData {
    int lightningDamage = 0;
    int searchNum = 0; // targets at a time
    float searchRange = 0;
    platform::AssetRef<platform::Template> startEffect{"Prefabs/Effect/LaserStartEffect.prefab"}; // at the muzzle
    platform::AssetRef<platform::Template> lightLine{"Prefabs/Effect/LaserLine.prefab"};          // to a target
    platform::AssetRef<platform::Template> endEffect{"Prefabs/Effect/LaserEndEffect.prefab"};     // at each hit
    float damageInterval = 0;                                                                     // seconds
    FIELDS(LightningCurveData, lightningDamage, searchNum, searchRange, startEffect, lightLine, endEffect,
           damageInterval)
};

// The same with all that the shooter changes, from the start of a shot to its end.
struct LightingCalcData {
    int searchNum = 0;
    float searchRange = 0;
    float damageInterval = 0;
    Battle::DamageProperty damageProperty, natureDamageProperty;
};

// Lightning that holds on to several enemies at once, from CreateLightningLine to HideLightningLine.
class LightningCurve : public BulletCurveBase {
public:
    LightningCurve();
    ~LightningCurve() override;

    LightningCurveData lightCurveData;
    LightingCalcData calcLightData;
    platform::Ref<platform::Transform> FirePoint;
    bool isPlayer = false;                      // the hero's, on foot or in a vehicle
    platform::Own<LightningLine> lightningLine; // made with the first shot
    bool isShooting = false;

    void InitBulletCurve(platform::Ref<platform::Transform> eulerBase, platform::Ref<platform::Transform> firePoint,
                         bool isPlayer, float fireOff, bool shootOnce) override;
    void CreateLightningLine();
    void HideLightningLine();
    void OnFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

    FIELDS_OF(LightningCurve, BulletCurveBase, lightCurveData)

private:
    void CalcLightningData();
    void StopSound();

    int seIndex = -1;
};

} // namespace Tessar
