/*
 * Names the kinds of active and triggered skills, the moments that set the triggered ones off, and
 * whom they aim at. Two enums are called SkillType: inside Tessar::Skill the plain name means the
 * triggered kinds, while elsewhere it means the hero's active ones unless it is qualified.
 */
#pragma once

#include "platform/core/fields.h"

// Kinds of the hero's active skills.
enum class SkillType { Roll, SpecialBullet, Summon };
ENUM_NAMES(SkillType, Roll, SpecialBullet, Summon)

namespace Tessar {

// The moments at which triggered skills run.
enum class TriggerSkillType {
    None,
    BulletHit,
    DmgPre,
    DmgPost,
    KillPost,
    SwitchWeaponPost,
    KillUnit,
    BeDamagedPre,
    BeDamagedPost,
    UseCharSkillPost,
    ShieldCost,
    UseCharSkillAndExit,
    SuperShieldCost,
};
// Repeats the enumerators by hand, so a new moment belongs in both lists.
ENUM_NAMES(TriggerSkillType, None, BulletHit, DmgPre, DmgPost, KillPost, SwitchWeaponPost, KillUnit, BeDamagedPre,
           BeDamagedPost, UseCharSkillPost, ShieldCost, UseCharSkillAndExit, SuperShieldCost)

namespace Skill {

// Kinds of triggered skills.
enum class SkillType {
    // The numbers are spelled out, so a kind added in between doesn't shift the values of those
    // after it.
    None = 0,
    FireFlag = 100,
    Ice = 101,
    PoisonTrap = 102,
    Lightning = 103,
    ElementEasyHurt = 104,
    ScatterSupport = 105,
    ThroughSupport = 106,
    EpAbsorb = 107,
    Crystal = 108,
    ShieldToEp = 109,
    KillDropHpRate = 110,
    Cleaner = 111,
    CleanerEx = 112,
    ExplodeClearCloseBullet = 113,
    PetProtect = 114,
    Damage = 200,
    Heal = 201,
    GenBuffGroup = 202,
    GenMagicCircle = 203,
    GenBulletCurve = 204,
};
ENUM_NAMES(SkillType, None, FireFlag, Ice, PoisonTrap, Lightning, ElementEasyHurt, ScatterSupport, ThroughSupport,
           EpAbsorb, Crystal, ShieldToEp, KillDropHpRate, Cleaner, CleanerEx, ExplodeClearCloseBullet, PetProtect, Damage,
           Heal, GenBuffGroup, GenMagicCircle, GenBulletCurve)

enum class SkillTargetType { None, Self, RangeAll, RangeEnemy, RangeFriend };
ENUM_NAMES(SkillTargetType, None, Self, RangeAll, RangeEnemy, RangeFriend)

} // namespace Skill
} // namespace Tessar
