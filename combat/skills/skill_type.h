#pragma once

#include "platform/core/fields.h"

// Kinds of the hero's active skills.
enum class SkillType { Roll, SpecialBullet, Summon };
ENUM_NAMES(SkillType, Roll, SpecialBullet, Summon)

namespace Tessar {

// The moments at which triggered skills run, whose skills, and what they are told.
enum class TriggerSkillType {
    None,
    BulletHit,           // of who hits, before the hit counts: the hit, the unit hit, what hit it
    DmgPre,              // never
    DmgPost,             // of who hit: the hit, the unit that lost hit points, who hit
    KillPost,            // of who killed: the hit, the killed unit, who killed
    SwitchWeaponPost,    // the hero's: the hero
    KillUnit,            // of who killed: the killed unit, or the broken prop
    BeDamagedPre,        // of the unit hit, first of all: the hit, the unit hit, who hit
    BeDamagedPost,       // of the unit that lost hit points: the same
    UseCharSkillPost,    // of the user, at the start of an active skill: the user
    ShieldCost,          // the hero's, when his shield takes a hit: the hero, the hit
    UseCharSkillAndExit, // of the user, at its end: the user
    SuperShieldCost,     // as ShieldCost, with the super shield
};
ENUM_NAMES(TriggerSkillType, None, BulletHit, DmgPre, DmgPost, KillPost, SwitchWeaponPost, KillUnit, BeDamagedPre,
           BeDamagedPost, UseCharSkillPost, ShieldCost, UseCharSkillAndExit, SuperShieldCost)

namespace Skill {

// Kinds of triggered skills.
enum class SkillType {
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
