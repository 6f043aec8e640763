#pragma once

#include "combat/bullets/store_force_curve.h"

namespace Tessar {

class UIHUD;

// The charged shot. Ending the charge only keeps how far it came; CreateBullet then fires with that.
class StoreForceCurveBullet : public StoreForceCurve {
public:
    void InitBulletCurve(platform::Ref<platform::Transform> eulerBase, platform::Ref<platform::Transform> firePoint,
                         bool isPlayer, float fireOff, bool shootOnce) override;
    void BeginToStoreForce() override;
    void ExitToStoreForce() override;
    void CreateBullet() override;
    void OnFrame() override;
    void OnDestroy() override;

    FIELDS_OF(StoreForceCurveBullet, StoreForceCurve)

private:
    void InitStoreEffect();
    platform::Routine SpwanBullet(uint32_t attackId);
    void SpwanBulletSync(uint32_t attackId);
    float ChargeRate() const; // of the time held, 0 to 1
    float ReadyTime(bool isPlayerBullet) const;

    platform::Ref<platform::SceneObject> storeEffect;
    platform::Ref<UIHUD> _hud; // shows the charge; looked up when it begins
    int bulletGroupIndex = 0;  // of the next group in its volley
    float _storeForceRate = 0; // of the latest charge, 0 to 1
    float baseSpeed = 0;       // of the bullets, as configured
};

} // namespace Tessar
