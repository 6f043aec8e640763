#pragma once

#include "app/data/affix_config.h"
#include "app/data/weapon_override_anim_info.h"
#include "combat/damage_attr.h"

namespace Tessar {

enum class WeaponGrade { WHITE, GREEN, BLUE, PURPLE, ORANGE, RED };
ENUM_NAMES(WeaponGrade, WHITE, GREEN, BLUE, PURPLE, ORANGE, RED)

enum class WeaponStyle { GUN, SWORD, STORE, LASER, SUMMON };
ENUM_NAMES(WeaponStyle, GUN, SWORD, STORE, LASER, SUMMON)

enum class WeaponHand { RIGHT, LEFT };
ENUM_NAMES(WeaponHand, RIGHT, LEFT)

// "Prefabs/Config/Weapon/" + id + ".asset". Angles are degrees, times seconds, placements local to their mount.
// Some of it has no caller yet.
struct WeaponData : platform::Asset {
    int weaponId = 0;       // its item
    std::string weaponName; // nothing reads it yet
    WeaponGrade weaponGrade = {};
    WeaponStyle weaponType = {};
    WeaponHand weapponHand = {};
    std::string weaponDes;   // nothing reads it yet
    std::string waeponSpDes; // nothing reads it yet
    float weaponAtk = 0;
    float critRate = 0;
    float critAtkRate = 0;
    float viewRange = 0;
    float attackInterval = 0;
    int attackEnCost = 0;              // energy for each attack
    float affixFix = 0;                // corrects what affixes gain from the weapon
    std::vector<int> closeAtkFxIdList; // effects of melee hits
    float atkRange = 0;                // melee reach
    float checkAngel = 0;              // melee hits targets up to this angle from the weapon's forward
    float shildStartTime = 0;          // a melee swing clears bullets from this time
    float shildEndTime = 0;            // to this one,
    float shildAngle = 0;              // within this sector
    float shilddis = 0;                // and distance
    float preAtkTime = 0;              // wind-up of a melee attack
    Battle::DamageAttr damageAttr = {};
    bool hasBulletCurve = true;
    platform::AssetRef<AffixConfig> affix;
    int affixLevel = 1;
    platform::AssetRef<AffixConfig> affix2;
    int affix2Level = 1;
    float atkMoveSpeedRate = 1;       // factor on the hero's speed while attacking,
    float atkMaxMoveSpeedRate = 1.5f; // and its upper bound
    float moveAniSpeed = 1;           // animation speeds: moving while attacking,
    float normalMoveAniSpeed = 1;     // moving otherwise,
    float meleeMoveAniSpeed = 1;      // moving in melee
    platform::Vector3 weaponPoint;    // in the hand
    platform::Vector3 weaponEulerAngle;
    platform::Vector3 weaponScale;
    platform::Vector3 weaponBackPoint; // on the back
    platform::Vector3 weaponBackEulerAngle;
    platform::Vector3 weaponBackScale;
    platform::Vector3 weaponDropScale{1, 1, 1};
    platform::Vector3 weaponInlayPos; // where parts are put in
    platform::Vector3 weaponInlayEulerAngle;
    platform::Vector3 weaponInlayScale;
    platform::Vector3 weaponFirePos;
    float aniSpeed = 1;  // animation speed of attacks
    float shakeTime = 0; // screen shake of each attack
    float shakeForce = 0;
    std::vector<WeaponOverrideAnimInfo> overrideAnimList;
    int noEgAtk = 0; // these hold instead while the hero has no energy
    WeaponOverrideAnimInfo noEgOverrideAni;
    float noEgAtkDis = 0;
    float noEgAtkAngel = 0;
    float noEgAtkInterval = 0;
    float noEgAtkAniSpeed = 1;

    // For those who place weapons by hand: take over how the weapon sits at its mount in the open scene, or the size of
    // its template. On a copy, as loaded records don't change.
    void ReadWeaponHandTransform();
    void ReadBackWeaponTransform();
    void SaveInlayStateTransform();
    void ReadNaScale();

    FIELDS_OF(WeaponData, platform::Asset, weaponId, weaponName, weaponGrade, weaponType, weapponHand, weaponDes,
              waeponSpDes, weaponAtk, critRate, critAtkRate, viewRange, attackInterval, attackEnCost, affixFix,
              closeAtkFxIdList, atkRange, checkAngel, shildStartTime, shildEndTime, shildAngle, shilddis, preAtkTime,
              damageAttr, hasBulletCurve, affix, affixLevel, affix2, affix2Level, atkMoveSpeedRate, atkMaxMoveSpeedRate,
              moveAniSpeed, normalMoveAniSpeed, meleeMoveAniSpeed, weaponPoint, weaponEulerAngle, weaponScale,
              weaponBackPoint, weaponBackEulerAngle, weaponBackScale, weaponDropScale, weaponInlayPos,
              weaponInlayEulerAngle, weaponInlayScale, weaponFirePos, aniSpeed, shakeTime, shakeForce, overrideAnimList,
              noEgAtk, noEgOverrideAni, noEgAtkDis, noEgAtkAngel, noEgAtkInterval, noEgAtkAniSpeed)
};

} // namespace Tessar
