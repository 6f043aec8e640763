#pragma once

#include <string>
#include <vector>

#include "app/data/action_group_config.h"
#include "app/data/carrier_co.h"
#include "app/data/element_materials.h"
#include "enemies/enemy_types.h"
#include "foundation/game_const.h"
#include "platform/assets/asset.h"

namespace platform {
struct Template;
struct Material;
struct AnimationClip;
} // namespace platform

namespace Tessar {

// Base stats of an enemy.
struct EnemyProperty {
    float enemyAtk = 0;                // attack
    float enemyHp = 0;                 // hit points
    float enemyAtkRange = 0;           // distance from which it attacks
    float enemyViewRange = 0;          // distance from which it sees the hero
    float enemySafeRange = 0;          // distance that it keeps, if its plan has `safeCheck`
    float enemyAtkInterval = 0;        // seconds between attacks
    float enemySpeed = 0;              // units a second
    float enemyWeight = 0;             // resists being pushed
    float enemyPreTime = 0;            // seconds of warning before an attack
    float enemyChargeTime = 0;         // charge: seconds,
    float enemyChargeSpeed = 0;        // units a second,
    float enemyChargeRaycastRange = 0; // distance at which an obstacle ends it
    float enemyChargeBackTime = 0;     // seconds to recover; nothing reads it yet
    float freeMoveMin = 0;             // length of a free move, from
    float freeMoveMax = 0;             // to
    float freeMoveSpeedRate = 0;       // factor on the speed of free moves
    float freeMoveRate = 0;            // chance of a free move, 0 to 1; nothing reads it yet
    FIELDS(EnemyProperty, enemyAtk, enemyHp, enemyAtkRange, enemyViewRange, enemySafeRange, enemyAtkInterval,
           enemySpeed, enemyWeight, enemyPreTime, enemyChargeTime, enemyChargeSpeed, enemyChargeBackTime,
           enemyChargeRaycastRange, freeMoveMin, freeMoveMax, freeMoveSpeedRate, freeMoveRate)
};

// The animation of one kind of entrance.
struct BorthCreateConfig {
    OpenCity::EnemyBorthType enemyBorthType = {};
    platform::AssetRef<platform::AnimationClip> borthClip;
    FIELDS(BorthCreateConfig, enemyBorthType, borthClip)
};

struct BorthConfig {
    std::vector<BorthCreateConfig> borthCreateConfigs;
    FIELDS(BorthConfig, borthCreateConfigs)
};

// The track that scrolls while a tracked enemy drives.
struct TrackMaterialConfig {
    std::string transformPath; // its renderer, below the model
    int materialIndex = 0;
    Carrier::CarrierBaseType trackType = {};
    FIELDS(TrackMaterialConfig, transformPath, materialIndex, trackType)
};

// "Prefabs/Config/Enemy/" + id + ".asset". Paths lead to children of the model.
struct EnemyConfig : platform::Asset {
    std::string enemyName; // nothing shows it yet
    int enemyId = 0;
    EnemyGrade enemyGrade = {};
    platform::AssetRef<platform::Template> enemyDeathCurve; // bullet curve fired where it dies
    platform::AssetRef<platform::Template> enemyDeathTrap;  // trap left where it dies
    platform::AssetRef<platform::Template> enemyDieEffect;
    EnemyProperty enemyProperty;
    EnemyMoveType SearchMoveType = EnemyMoveType::FreeMove; // while it looks for the hero
    std::vector<ActionGroupWrapper> allActionGroups;        // its attacks
    float borthEffectSize = 1;
    BorthConfig borthConfigs;
    std::string atkWarningObj;   // path
    std::string selectedObj;     // path
    bool bHurtShift = false;     // its hits push along its own heading
    bool colliderDamage = false; // hurts the hero by touch
    int callEnemyLimit = 0;      // most enemies that it may call
    Tessar::ElementMaterials ElementMaterials;
    std::string rotateObjPath;        // the part that turns to the target
    bool dieDirectCollection = false; // bosses: gone at once, without the death scene
    float fixedPlayerViewRange = 0;   // if above 0, the hero targets it from here instead of by his own view range
    float jumpAniSpeed = 1;           // of its clip, which says how long a jump takes
    float jumpSpeed = 5;              // units a second, flat
    float jumpYSpeed = 3;             // and upward
    float jumpRange = 3;              // nothing reads these three yet: distance,
    float jumpTime = 1;               // seconds,
    float jumpRate = 0.5f;            // chance, 0 to 1
    TrackMaterialConfig trackMaterialConfig;
    FIELDS_OF(EnemyConfig, platform::Asset, enemyName, enemyId, enemyGrade, enemyDeathCurve, enemyDeathTrap,
              enemyDieEffect, enemyProperty, SearchMoveType, allActionGroups, borthEffectSize, borthConfigs,
              atkWarningObj, selectedObj, bHurtShift, colliderDamage, callEnemyLimit, ElementMaterials, rotateObjPath,
              dieDirectCollection, fixedPlayerViewRange, jumpAniSpeed, jumpRange, jumpTime, jumpSpeed, jumpYSpeed,
              jumpRate, trackMaterialConfig)
};

// Enemies that jump.
struct JunmpEnemyConfig : EnemyConfig {
    FIELDS_OF(JunmpEnemyConfig, EnemyConfig)
};

} // namespace Tessar
