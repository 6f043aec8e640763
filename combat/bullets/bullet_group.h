#pragma once

#include "combat/bullets/bullet_data.h"
#include "foundation/follow_target.h"
#include "platform/scene/object.h"

namespace Tessar {

class Bullet;
class Unit;

// Bullets that are shot and fly together: a copy of "Prefabs/BulletGroup/BulletGroup_N.prefab" with them as children.
//
// Who shoots takes one from BulletGroupManager, places and aims it, sets `source`, `target`, `targetPos` and
// `bulletAttackId`, then calls SetGroupData and StartMove, all within one frame. Some of it has no caller yet.
class BulletGroup : public platform::Component {
public:
    bool IsActive = false;                              // taken from its pool
    platform::Ref<platform::Transform> bulletGroupRoot; // its place in the pool
    int bulletGroupId = 0;
    uint32_t bulletAttackId = 0; // the same for a whole volley
    BulletGroupData bulletGroupData_;
    bool startMove = false;
    float lifeTimer = 0; // seconds in flight
    std::vector<platform::Ref<Bullet>> bulletList;
    float speedBase = 0;                                  // what the speed curve multiplies
    platform::Curve speedCurve_;                          // may be empty
    float accTimer = 0;                                   // seconds along it
    platform::AssetRef<platform::Template> exploreEffect; // shown at what a bullet hits
    int exlporeSEIndex = -1;                              // of the explosion sounds; -1 is silent
    platform::Ref<FollowTarget> follow;                   // carries the group along, made when needed
    platform::Vector3 targetPos{0};
    platform::Ref<Unit> target;                        // for homing
    platform::Ref<Unit> source;                        // who shot
    float followRate = 3;                              // how fast homing bullets turn
    float firePointEffectTimer = 0;                    // seconds until hidden bullets appear
    platform::Ref<platform::Transform> totalMovePoint; // what a formation moves with

    void OnSpwan();
    virtual void OnDespwan(); // back to the pool, as it was
    void GetBullet();         // collects the bullets

    void SetGroupData(const BulletGroupData& data, const platform::Curve& curve);
    BulletGroupData GetGroupData() const { return bulletGroupData_; }
    bool IsPlayerBullet() const { return bulletGroupData_.isPlayerBullet; }

    virtual int GetSEIndexByIndex(); // the explosion sound, 0 for none
    virtual void StartMove();
    virtual void DoFixedUpdate(); // each physics step
    virtual void BulletUpdate();
    virtual void BulletPathCurveUpdate();
    virtual void BulletMove();
    virtual void OnBulletDisable(platform::Ref<Bullet> bullet);              // it hit something
    virtual void SetFollowTarget(platform::Ref<platform::Transform> target); // null: no longer

    FIELDS_OF(BulletGroup, platform::Component, bulletGroupId, bulletGroupData_, exploreEffect, exlporeSEIndex,
              followRate)

    static float Step(); // seconds of a physics step

protected:
    void InitDeathObjects(Bullet& bullet);
    void InitPathWayCurve(Bullet& bullet);
    void Move(platform::Transform& bulletTf);
    void FindTarget(platform::Vector3 from);

private:
    void ShowFirePointEffect(const BulletFirePointEffect& effect);
    std::vector<platform::Ref<platform::SceneObject>> fireEffects_; // of this flight
};

} // namespace Tessar
