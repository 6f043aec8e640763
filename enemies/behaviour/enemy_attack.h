#pragma once

#include <memory>
#include <vector>

#include "combat/bullets/store_force_curve.h"
#include "units/unit_fsm.h"

namespace Tessar {
class Enemy;
class StoreForceLaserCurve;
struct SingleAction;
} // namespace Tessar

namespace Tessar::FSM::Enemy {

// Plays the timed actions of the enemy's plan. Without a plan its clip begins and ends the attack.
class Attack : public UnitState<Tessar::Enemy> {
public:
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;

private:
    void PlayPlan(float oldTime);
    void KeepDistance();
    void UpdateSkills();
    void Begin(std::shared_ptr<const SingleAction> action); // its moment has come
    void SetAnimatorParam(const SingleAction& action);

    void Strike();
    void Shoot(const SingleAction& action);
    void StartLaser(platform::Ref<StoreForceLaserCurve> laser);
    void OnLaserFires(platform::Ref<StoreForceLaserCurve> laser);
    void OnLaserEnds(platform::Ref<StoreForceLaserCurve> laser);
    void StartSkill(std::shared_ptr<const SingleAction> action);
    void PlayEffect(const SingleAction& action);
    void ShowGhost(const SingleAction& action, bool show);

    // Those that this attack has started.
    std::vector<platform::Ref<StoreForceLaserCurve>> storeForceLaserCurves;
    std::vector<platform::Ref<StoreForceCurve>> storeForceCurves;
    platform::Own<EnemyEmptyStoreForceCurveOwner> curveOwner; // who holds them
    bool safeCheckState = false;                              // backs off, as the target is too close
};

} // namespace Tessar::FSM::Enemy
