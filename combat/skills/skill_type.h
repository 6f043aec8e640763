#pragma once

#include "platform/core/fields.h"
#include "platform/core/ref.h"

// Kinds of the hero's active skills.
enum class SkillType { Roll, SpecialBullet, Summon };
ENUM_NAMES(SkillType, Roll, SpecialBullet, Summon)

namespace Tessar {

class Bullet;
class Decorate;
class Unit;
namespace Battle {
class Damage;
}

// The moments at which triggered skills run, whose skills, and which members of SkillMoment they are told.
enum class TriggerSkillType {
    None,
    BulletHit,           // of who hits, before the hit counts: hit, unit (hit), source, and the bullet if it was one
    DmgPre,              // never
    DmgPost,             // of who hit: hit, unit (that lost hit points), source
    KillPost,            // of who killed: hit, unit (killed), source
    SwitchWeaponPost,    // the hero's: unit (himself)
    KillUnit,            // of who killed: unit (killed), or prop (broken)
    BeDamagedPre,        // of the unit hit, first of all: hit, unit (itself), source
    BeDamagedPost,       // of the unit that lost hit points: the same
    UseCharSkillPost,    // of the user, at the start of an active skill: unit (himself)
    ShieldCost,          // the hero's, when his shield takes a hit: hit, unit (himself), source
    UseCharSkillAndExit, // of the user, at its end: unit (himself)
    SuperShieldCost,     // as ShieldCost, with the super shield
};
ENUM_NAMES(TriggerSkillType, None, BulletHit, DmgPre, DmgPost, KillPost, SwitchWeaponPost, KillUnit, BeDamagedPre,
           BeDamagedPost, UseCharSkillPost, ShieldCost, UseCharSkillAndExit, SuperShieldCost)

// What triggered skills are told of their moment. What it doesn't have is null.
struct SkillMoment {
    Battle::Damage* hit = nullptr;          // which they may still change; gone when the moment is over
    platform::Ref<Unit> unit = nullptr;     // whom it happens to
    platform::Ref<Unit> source = nullptr;   // who hit
    platform::Ref<Bullet> bullet = nullptr; // that hit
    platform::Ref<Decorate> prop = nullptr; // that broke
};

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
           EpAbsorb, Crystal, ShieldToEp, KillDropHpRate, Cleaner, CleanerEx, ExplodeClearCloseBullet, PetProtect,
           Damage, Heal, GenBuffGroup, GenMagicCircle, GenBulletCurve)

enum class SkillTargetType { None, Self, RangeAll, RangeEnemy, RangeFriend };
ENUM_NAMES(SkillTargetType, None, Self, RangeAll, RangeEnemy, RangeFriend)

} // namespace Skill
} // namespace Tessar
