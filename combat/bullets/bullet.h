#pragma once

#include "combat/bullets/bullet_group.h"

namespace platform {
class Animator;
class FracturedObject;
class TrailRenderer;
} // namespace platform

namespace Tessar {

class BulletCurveBase;

// One projectile of a group, which moves it. Its collider is a trigger on the bullets' layer.
// Some of it has no caller yet.
class Bullet : public platform::Component {
public:
    platform::Ref<BulletGroup> owner;
    BulletGroupData data;                                 // its own copy: triggered skills and bounces change it
    platform::Vector3 prePosition{0};                     // at the end of the previous frame
    platform::AssetRef<platform::Template> exploreEffect; // shown at what it hits
    bool throughSupport = false;                          // these two belong to the skill that lets bullets pass
    int throughNum = 0;
    bool totalMove = false;                                   // keeps its place in the formation
    platform::Vector3 totalMoveOffset{0};                     // that place
    platform::Ref<BulletCurveBase> deathCurve;                // fired where it ends
    int bulletDieEffectId = 0;                                // 0 for the usual one, less for none
    int deathEnemyId = 0, deathTrapId = 0;                    // come where it ends
    std::vector<platform::Ref<BulletCurveBase>> pathWayCurve; // emitters that it carries
    float pathWayBulletTimer = 0;                             // seconds since they shot

    void SaveOriginTrans(platform::Vector3 originPos, platform::Vector3 originEur, platform::Vector3 originScale,
                         bool originActive);
    void ResetOriginTrans();
    void CreateDeathCurve(); // leaves behind what its data asks for
    void SetExEffect(platform::AssetRef<platform::Template> effect) { exploreEffect = std::move(effect); }
    void SetDeathCurve(platform::Ref<BulletCurveBase> curve) { deathCurve = curve; }
    // Turns it away from a point, level, and against enemies.
    void BounceFrom(platform::Vector3 point);

    // Bursts a prop that is prepared for it, where the bullet strikes it.
    void CheckAttackBreakable(platform::SceneObject& other);
    // The pieces fly for `stopTime` seconds, then lie still, and most of them go.
    static platform::Routine Fractured(platform::Ref<platform::FracturedObject> fracturedObj,
                                       platform::Vector3 position, float force, float stopTime);

    void OnCreate() override;
    void OnLateFrame() override;
    void OnTriggerEnter(platform::Ref<platform::Collider> other) override;
    FIELDS_OF(Bullet, platform::Component, bulletDieEffectId)

private:
    void CheckAttackWall();
    void CheckAttackEnemy(platform::SceneObject& other);
    void AttackHero(platform::SceneObject& other);
    void AttackDecorate(platform::SceneObject& other);
    void TouchBullet(Bullet& other);
    void End();
    void ShowHitEffect(platform::SceneObject& other, bool limited);
    Battle::Damage MakeDamage() const;

    bool _originActive = true;
    platform::Vector3 _originPos{0}, _originEur{0}, _originScale{1};
    std::vector<platform::Ref<platform::TrailRenderer>> _trails;
    platform::Ref<platform::Animator> _animator;
    bool _originAnimatorEnabled = false;
};

} // namespace Tessar
