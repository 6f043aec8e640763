#pragma once
// Attack plans of enemies and pets: timed actions, and how the unit moves around them.

#include <string>
#include <vector>

#include "enemies/enemy_types.h"
#include "foundation/game_const.h"
#include "platform/assets/asset.h"

namespace platform {
struct Template;
struct Material;
} // namespace platform

namespace Tessar {
namespace Skill::Enemy {

enum class EnemySkillType { None, Jumper, Charge, MoveAttack, FlyFall, Bomber, Affix, CallEnemy };
ENUM_NAMES(EnemySkillType, None, Jumper, Charge, MoveAttack, FlyFall, Bomber, Affix, CallEnemy)

} // namespace Skill::Enemy

struct PlayEffectParam {
    int effectId = 0;
    std::string playPoint; // child of the model
    bool isFollow = false; // the effect follows that point
    bool atOwner = false;  // plays at the unit instead
    FIELDS(PlayEffectParam, effectId, playPoint, isFollow, atOwner)
};

struct FlyFallParam {
    platform::AssetRef<platform::Template> warningEffectPref;
    float warningEffectFollowTime = 0; // seconds
    float warningEffectTime = 0;       // seconds
    float takeDamageTime = 0;          // seconds
    float takeDamageRange = 0;
    FIELDS(FlyFallParam, warningEffectPref, warningEffectFollowTime, warningEffectTime, takeDamageTime, takeDamageRange)
};

struct ChargeParam {
    platform::AssetRef<platform::Template> warningEffectPref;
    bool isThroughChar = false; // runs through characters
    FIELDS(ChargeParam, warningEffectPref, isThroughChar)
};

struct BomberParam {
    platform::AssetRef<platform::Template> effectPref; // nothing reads it yet: all blasts look the same
    float damageDelay = 0;                             // seconds
    int damageValue = 0;
    float damageRange = 0;
    FIELDS(BomberParam, effectPref, damageDelay, damageValue, damageRange)
};

struct MaterialParam {
    platform::AssetRef<platform::Material> material;
    FIELDS(MaterialParam, material)
};

struct CameraFieldViewParam {
    int fieldOfView = 0; // degrees
    FIELDS(CameraFieldViewParam, fieldOfView)
};

enum class AnimatorParamType { Int, Float, Bool, Trigger };
ENUM_NAMES(AnimatorParamType, Int, Float, Bool, Trigger)

// One action of a plan. The fields below `type` serve the types that need them.
struct SingleAction {
    float startTime = 0; // seconds within the plan
    float stopTime = 0;
    bool continuous = false; // acts in every frame between the two, instead of once at the start
    ActionTypeEnum type = {};
    int generalId = 0; // nothing reads it yet
    int bulletCurveId = 0;
    std::string firePoint; // child of the model
    Tessar::PlayEffectParam PlayEffectParam;
    Skill::Enemy::EnemySkillType skillId = {};
    bool forward = false;     // the skill moves the unit forward
    float skillMoveSpeed = 0; // units a second
    Tessar::FlyFallParam FlyFallParam;
    Tessar::ChargeParam ChargeParam;
    Tessar::BomberParam BomberParam;
    Tessar::MaterialParam MaterialParam;
    CameraFieldViewParam cameraFieldViewParam;
    int affixSkillId = 0;
    std::string callEnemyId;   // ids of the enemies called
    float callEnemyGap = 0.3f; // seconds between them
    AnimatorParamType AnimParamType = {};
    std::string AnimParamName;
    std::string AnimParamValue;
    FIELDS(SingleAction, startTime, stopTime, continuous, type, generalId, bulletCurveId, firePoint, PlayEffectParam,
           skillId, forward, skillMoveSpeed, FlyFallParam, ChargeParam, BomberParam, MaterialParam,
           cameraFieldViewParam, affixSkillId, callEnemyId, callEnemyGap, AnimParamType, AnimParamName, AnimParamValue)
};

// Between attacks.
struct MoveInWaitAttack {
    bool priorityWhenInCD = false;           // nothing reads it yet
    EnemyMoveType moveTypeWhenOutRange = {}; // the target is out of range
    EnemyMoveType moveTypeWhenInCD = {};     // the attack isn't ready yet
    bool safeCheck = false;                  // it backs off from who comes nearer than its safe range
    bool ignoreAttackRange = false;
    bool canRotateToTarget = false;
    EnemyMoveType defaultMoveType = EnemyMoveType::FreeMove;
    FIELDS(MoveInWaitAttack, priorityWhenInCD, moveTypeWhenOutRange, moveTypeWhenInCD, safeCheck, ignoreAttackRange,
           canRotateToTarget, defaultMoveType)
};

// The warning before an attack.
struct InPreAttack {
    EnemyMoveType moveType = {};
    float time = 0; // seconds
    bool canRotateToTarget = false;
    platform::AssetRef<platform::Template> effectPref;
    FIELDS(InPreAttack, moveType, time, canRotateToTarget, effectPref)
};

struct InAttack {
    EnemyMoveType moveType = {};
    bool canRotateToTarget = false;
    bool canBeFreezed = false;
    bool checkSafeArea = false;
    RangeFloatArea safeArea;
    EnemyMoveType exitMoveType = EnemyMoveType::FreeMove; // after the attack
    FIELDS(InAttack, moveType, canRotateToTarget, canBeFreezed, checkSafeArea, safeArea, exitMoveType)
};

struct ActionGroupConfig : platform::Asset {
    float totalTime = 0; // seconds
    Tessar::MoveInWaitAttack MoveInWaitAttack;
    InPreAttack ParamInPreAttack;
    InAttack ParamInAttack;
    std::vector<SingleAction> types;
    FIELDS_OF(ActionGroupConfig, platform::Asset, totalTime, MoveInWaitAttack, ParamInPreAttack, ParamInAttack, types)
};

// A plan among the others of a unit.
struct ActionGroupWrapper {
    int weight = 10;        // in the draw
    bool isHpCheck = false; // only while the unit's share of hit points lies within HpRange
    RangeFloatArea HpRange{0, 1};
    RangeFloatArea DistanceRange{0, 40}; // to the target
    platform::AssetRef<ActionGroupConfig> actionGroup;
    FIELDS(ActionGroupWrapper, weight, isHpCheck, HpRange, DistanceRange, actionGroup)
};

} // namespace Tessar
