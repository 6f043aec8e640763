#pragma once
// Emitters: whatever throws projectiles or beams. An owner makes one, sets `source` and binds it with InitBulletCurve;
// then, for each shot, sets `target` and `targetPos` and calls CreateBullet.

#include <optional>

#include "combat/bullets/bullet_data.h"
#include "platform/scene/object.h"

namespace Tessar {

class BulletGroup;
class Unit;

class BulletCurveBase : public platform::Component {
public:
    uint32_t guid = 0;              // new with each InitBulletCurve
    float firePosOff = 0;           // bullets appear so far ahead of the muzzle
    bool shootOnce = false;         // the emitter's object goes after one shot
    float damageRate = 0;           // configured, but nothing asks for it
    int bossCurveId = 0;            // if above 0, the firing sound itself
    Tessar::BulletSE bulletSE = {}; // else it is chosen by family
    int bulletSEIndex = -1;         // and place therein; -1 is silent
    BulletShootDir targetDir = {};
    bool isolated = false; // the shooter's strength and buffs don't count
    platform::Vector3 targetPos{0};
    platform::Ref<Unit> target;
    platform::Ref<Unit> source;              // who shoots
    platform::Ref<platform::Transform> body; // his, when the muzzle is ahead of it
    Battle::DamageAttr damageAttr = {};
    BulletCurveProperty curveProperty; // of the latest shot

    // A new one in its parent's place, from "Prefabs/BulletCurve/BulletCurve_<id>.prefab" or another template. Null
    // without one.
    static platform::Ref<BulletCurveBase> Make(const std::string& id, platform::Ref<platform::Transform> parent);
    static platform::Ref<BulletCurveBase> Make(const platform::Template& curvePrefab,
                                               platform::Ref<platform::Transform> parent);

    // `eulerBase` gives the direction and `firePoint` the place of what is shot.
    virtual void InitBulletCurve(platform::Ref<platform::Transform> eulerBase,
                                 platform::Ref<platform::Transform> firePoint, bool isPlayer, float fireOff,
                                 bool shootOnce);
    virtual void CreateBullet() {}
    virtual void StopCreateBullet() {} // what flies already goes on
    virtual int GetSEIndexByType();    // the firing sound, 0 for none

    // Fills `curveProperty`: adds the shooter's offence, weapon and bullet buffs to what is configured.
    void CalcCurveProperty(const BulletGroupData& originData, int bulletNum, float bulletInterval, int randomAngel);
    void SetBulletRotation(platform::Ref<platform::Transform> transform,
                           platform::Ref<platform::Transform> baseTransform);
    // Where a shot begins whose muzzle is past an enemy who presses against the shooter, or past a wall: there, so that
    // neither is skipped. Nothing when the way to the muzzle is free.
    std::optional<platform::Vector3> BeforeMuzzle(platform::Vector3 muzzle, bool isPlayer) const;

    FIELDS_OF(BulletCurveBase, platform::Component, damageRate, bossCurveId, bulletSE, bulletSEIndex, targetDir,
              isolated)

protected:
    // How far group `index` of `count` is turned, so that neighbours are `angle` apart and the fan points ahead.
    static float FanAngle(float angle, int index, int count);
    // A group of bullets for this shot, yet to be placed and launched. Null when there is no such template.
    platform::Ref<BulletGroup> TakeGroup(int bulletGroupId, uint32_t attackId);
    // Sends a group on its way that stands at the muzzle and is aimed.
    void Launch(platform::Ref<BulletGroup> group, const BulletGroupData& data, const platform::Curve& speed) const;
    void PlayFireSound(); // once
    // Puts the emitter itself to the muzzle: those that are held move along with it.
    void AttachTo(platform::Ref<platform::Transform> firePoint);
};

} // namespace Tessar
