#pragma once

#include "combat/bullets/store_force_curve.h"

namespace Tessar {

// A jet of a flame: it hurts in a cone.
struct FxCheckModel {
    float checkDis = 0;
    float checkAngel = 0; // degrees, from one side to the other
    platform::Ref<platform::SceneObject> fxObj;
};

// The flame: burns for as long as it is held.
class StoreForceCurveFire : public StoreForceCurve {
public:
    platform::AssetRef<platform::Template> _fireEffect; // one jet
    float _checkAnglePerFire = 0;                       // props are hit within this cone, degrees
    float _checkDisPerFire = 0;                         // reach
    std::vector<FxCheckModel> checkModels;              // the jets

    void BeginToStoreForce() override;
    void ExitToStoreForce() override;
    void OnFrame() override;
    void OnDisable() override;

    FIELDS_OF(StoreForceCurveFire, StoreForceCurve, _fireEffect, _checkAnglePerFire, _checkDisPerFire)

private:
    void InitFireEffects(int bulletNum, float curveAngel);
    void ShowFireEffect();
    void HideFireEffect();
    void SetLooping(const FxCheckModel& jet, bool on);
    void StopSound();
    void CheckEnemyCost();
    void CheckDamage();
    void Burn();
    bool Reaches(const FxCheckModel& jet, const Unit& unit, float nearRange) const;
    void HurtEnemies(const FxCheckModel& jet);
    void HurtHero(const FxCheckModel& jet);
    void HurtDecorates();
    Battle::Damage MakeDamage() const;

    float _checkTimer = 0, _egCostTimer = 0; // seconds since damage, and since the last payment
    bool hasShowSE = false;
    int playSeIndex = -1;
};

} // namespace Tessar
