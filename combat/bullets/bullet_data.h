#pragma once
// What emitters, bullet groups and bullets are configured with. Times are seconds, angles degrees, distances units.

#include <string>

#include "combat/damage.h"
#include "platform/animation/curve.h"
#include "platform/assets/asset.h"

namespace platform {
struct Template;
}

namespace Tessar {

enum class BulletType {
    SINGLEBULLET,
    SPECIALBULLET, // its volleys keep their size, whatever the shooter's buffs
};
ENUM_NAMES(BulletType, SINGLEBULLET, SPECIALBULLET)

// Where a volley is aimed.
enum class BulletShootDir {
    FirePointDir,   // as the emitter stands
    TargetPlaneDir, // at the target, but level
    Target3dDir,
};
ENUM_NAMES(BulletShootDir, FirePointDir, TargetPlaneDir, Target3dDir)

// Family of the firing sound.
enum class BulletSE {
    Pistol,
    Sniper,
    Shotgun,
    Machinegun,
    RocketLauncher,
    MultipleRocket,
    BowFire,
    FireWeapon,
    IceWeapon,
    ElecWeapon,
    Enemy,
    Explore,
};
ENUM_NAMES(BulletSE, Pistol, Sniper, Shotgun, Machinegun, RocketLauncher, MultipleRocket, BowFire, FireWeapon,
           IceWeapon, ElecWeapon, Enemy, Explore)

// Homing.
struct BulletFollowData {
    bool isFollow = false;
    bool isYFollow = false; // also up and down
    float forwardTime = 0;  // flies straight first
    float followTime = 0;   // then turns to the target for so long
    FIELDS(BulletFollowData, isFollow, isYFollow, forwardTime, followTime)
};

// The flash at the muzzle.
struct BulletFirePointEffect : platform::Asset {
    platform::AssetRef<platform::Template> prefab; // without one there is no delay either
    float delay = 0;                               // bullets stay hidden and still until then
    platform::Vector3 scale{1};
    float offset = 0; // bullets and effects start so much farther ahead
    FIELDS_OF(BulletFirePointEffect, platform::Asset, prefab, delay, scale, offset)
};

// Two emitters that each bullet carries along.
struct BulletPathCreateData : platform::Asset {
    int bulletCurveId = 0;    // their template, 0 for none
    float createInterval = 0; // between their shots
    float offAngel = 0;       // one is turned so far to the right, the other to the left
    FIELDS_OF(BulletPathCreateData, platform::Asset, bulletCurveId, createInterval, offAngel)
};

// One firing of a bullet group. The group and each bullet have a copy of their own.
struct BulletGroupData {
    float bulletSpeed = 0;
    float bulletLifeTime = 0;
    bool bThroughWall = false;
    bool bReflect = false;                       // bounces off walls
    float curveAngel = 0;                        // between neighbours of a volley
    int bulletAtk = 0;                           // in the element below
    Battle::DamageProperty damageProperty;       // bulletAtk and all that the shooter adds
    Battle::DamageProperty natureDamageProperty; // the same without the shooter's buffs
    Battle::DamageAttr damageAttr = {};
    int bulletShock = 0;            // knock-back force
    std::string deathBulletCurveId; // emitter fired where a bullet ends; empty for none
    int deathEnemyId = 0;           // enemy that comes there
    int deathTrapId = 0;            // trap that is left there
    platform::AssetRef<BulletPathCreateData> bulletPathCreateData;
    bool isTotalMove = false;       // bullets keep their formation
    bool isThroughChar = false;     // passes through those it hits
    bool isPlayerBullet = false;    // hurts enemies, else the hero and pets
    bool isShootFromCenter = false; // not from the muzzle
    bool isFollowShooter = false;   // moves along with him
    platform::AssetRef<BulletFirePointEffect> firePointEffect;
    BulletFollowData follow;
    bool disableBullet = false;          // removes bullets of the other side that it touches
    bool disableWhenTouchBullet = false; // and is removed by them
    bool bounceBulletAbility = false;    // turns them back, when its shooter has that buff
    FIELDS(BulletGroupData, bulletSpeed, bulletLifeTime, bThroughWall, bReflect, curveAngel, bulletAtk, damageAttr,
           bulletShock, deathBulletCurveId, deathEnemyId, deathTrapId, bulletPathCreateData, isTotalMove, isThroughChar,
           isPlayerBullet, isShootFromCenter, isFollowShooter, firePointEffect, follow, disableBullet,
           disableWhenTouchBullet, bounceBulletAbility)
};

// A firing, with all that the shooter changes.
struct BulletCurveProperty {
    int bulletNum = 0;        // groups in each salvo
    float bulletInterval = 0; // after each group; 0 fires them at once
    int randomAngel = 0;      // each group strays up to so far to either side
    BulletGroupData bulletGroupData;
};

// A volley as it is configured.
struct BulletCurveData {
    int bulletGroupId = 0; // template of its groups
    int bulletNum = 0;
    int bulletShowNum = 0;   // the same for SPECIALBULLET
    int bulletFireTimes = 1; // salvos
    Tessar::BulletType bulletType = {};
    float bulletInterval = 0;
    float timesInterval = 0; // after each salvo
    int randomAngel = 0;
    BulletGroupData bulletGroupData;
    platform::Curve speedCurve_;  // factor on the speed over the time in flight
    std::string curveDescription; // for designers
    FIELDS(BulletCurveData, bulletGroupId, bulletNum, bulletShowNum, bulletFireTimes, bulletType, bulletInterval,
           timesInterval, randomAngel, bulletGroupData, speedCurve_, curveDescription)
};

} // namespace Tessar
