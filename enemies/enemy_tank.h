#pragma once

#include "enemies/enemy.h"

namespace Tessar {

// An enemy on tracks. Its turret turns to the target by itself, and a wreck takes the place of its body.
class EnemyTank : public Enemy {
public:
    using Enemy::Enemy;

    float FaceAngleT() const; // where the turret points, degrees in the world
    void SetFaceAngleT(float degrees);
    void OnDieAnimShow();

    void InitComponents() override;
    void OnSpwan() override;
    void OnDespwan() override;
    void RotateToTarget(platform::Vector3 position, float t) override;
    void OnDeathEnd() override;

protected:
    void WatchTarget(bool) override {} // the turret does

private:
    platform::Routine LeaveWreck();

    platform::Ref<platform::SceneObject> _tankNormalBody;
    platform::Ref<platform::Transform> _dieObj;
    platform::Ref<platform::Transform> _headObj;                            // the turret
    platform::Ref<platform::Transform> _headObjNormalRoot, _headObjDieRoot; // its mounts, with their z axis upwards
    float _dieAnimTimer = 0;                                                // seconds that the wreck is seen
};

} // namespace Tessar
