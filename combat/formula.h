/*
 * Computes affix values from a level and the weapon's numbers. The macros turn one expression into
 * a static function with a shared signature, so callers pass the same two arguments whether or not
 * a formula uses both; they are undefined again at the end. Where a formula uses atkInterval, its
 * result rises with it, so a slow weapon gets more from each attack than a quick one.
 */
#pragma once
// How the values of affixes grow with their level.

#include <algorithm>

#include "platform/core/math.h"

namespace Tessar {

// The weapon in hand, as far as affixes on the hero depend on it. For other units only the interval counts.
struct PropParam {
    float atkInterval = 0; // seconds, with the charge
    float weaponAtk = 0;
    float critRate = 0;
    float critAtkRate = 0;
    float affixFix = 0;
    int weaponCost = 0; // energy for each attack
};

namespace Carrier {
// Declared only, so that CarrierAtk can take a reference without the vehicle's header.
class CarrierDate;
}

} // namespace Tessar

// All take the level, from 0, and the weapon. Rates are fractions, times seconds.
namespace Tessar::Formula {

using platform::RoundToInt;

// The result converts to Type on return, so a fractional expression under int would lose its
// fraction; those use the rounded macro below.
#define LEVEL_FORMULA(Type, Name, ...)                                                                                 \
    static constexpr Type Name([[maybe_unused]] int level, [[maybe_unused]] const PropParam& param) {                  \
        return __VA_ARGS__;                                                                                            \
    }
#define LEVEL_FORMULA_ROUNDED(Name, ...)                                                                               \
    static int Name([[maybe_unused]] int level, [[maybe_unused]] const PropParam& param) {                             \
        return RoundToInt(__VA_ARGS__);                                                                                \
    }
// Elements make each attack dearer.
#define ELEMENT_EP_COST LEVEL_FORMULA_ROUNDED(EpCost, 0.51f * level * std::max(param.weaponCost, 1))

// At level 2 with a weaponCost of 3, EpCost is 0.51 * 2 * 3 = 3.06, rounded to 3. A weapon that
// costs 0 counts as 1, so the element still costs 1 there. An interval of 0.7 s doubles
// FireFlagRate from 0.2 to 0.4.
struct FireBullet {
    LEVEL_FORMULA_ROUNDED(Physics, 1.5f * level + 1) // taken from the plain attack
    LEVEL_FORMULA(int, FireDamage, 2 * level + 3)
    LEVEL_FORMULA(float, FireCrit, 0.07f * level + 0.1f)
    LEVEL_FORMULA(float, PartDamage, 0.3f * level + 0.3f)
    LEVEL_FORMULA(float, FireFlagRate, (param.atkInterval / 0.7f + 1) * 0.2f)
    LEVEL_FORMULA(float, FireExploreRate, (2 * param.atkInterval + 1) * 0.2f)
    LEVEL_FORMULA(float, PartDamageCritRate, 0.5f)
    ELEMENT_EP_COST
};

// IceSpeedDown is 0.3 for an interval of 0 and 0.6 at 0.7 s; the level doesn't enter it.
struct Ice {
    LEVEL_FORMULA(int, Physics, level + 1)
    LEVEL_FORMULA_ROUNDED(IceDamage, 1.5f * level + 1)
    LEVEL_FORMULA(float, IceCrit, 0.07f * level + 0.3f)
    LEVEL_FORMULA(float, ExtraDamageRate, 1)
    LEVEL_FORMULA(float, ExtraDamage, 1.5f * level + 1.5f)
    LEVEL_FORMULA(float, IceSpeedDown, (param.atkInterval / 0.7f + 1) * 0.3f)
    LEVEL_FORMULA(float, IceFreeze, (param.atkInterval / 0.07f + 1) * 0.02f)
    LEVEL_FORMULA(float, PartDamageCritRate, 1)
    ELEMENT_EP_COST
};

struct Poison {
    LEVEL_FORMULA_ROUNDED(Physics, 0.8f * level + 1)
    LEVEL_FORMULA(int, PoisonDamage, level + 2)
    LEVEL_FORMULA(float, PoisonCrit, 0.06f * level + 0.3f)
    LEVEL_FORMULA(float, PartDamage, 0.3f * level + 0.3f)
    LEVEL_FORMULA(float, PartDamageRate, (param.atkInterval / 0.4f + 1) * 0.1f)
    LEVEL_FORMULA(int, DirectDamage, level + 2)
    ELEMENT_EP_COST
};

struct Lightning {
    LEVEL_FORMULA(int, Physics, level + 1)
    LEVEL_FORMULA(int, LightningDamage, level + 1)
    LEVEL_FORMULA(float, LightningCrit, 0.07f * level + 0.4f)
    LEVEL_FORMULA(float, PartDamageRate, (param.atkInterval / 0.45f + 1) * 0.07f)
    LEVEL_FORMULA(float, PartDamage, 0.1f * level + 0.5f)
    LEVEL_FORMULA(float, PartDamageCritRate, 1)
    ELEMENT_EP_COST
};

struct ElementEasyHurt {
    LEVEL_FORMULA(float, PartDamage, 0.1f * level + 1)
    LEVEL_FORMULA(float, PartDamageCritRate, 1)
    ELEMENT_EP_COST
    // Extra damage for one element of a hit. This level counts from 1.
    static int CalcDamage(int originAttack, float crit, int level, float attackInterval) {
        // With level 2, attack 10, crit 0.5 and an interval of 1 s: 2 * (15 * 2) = 60. Level 0
        // would give nothing, hence the count from 1.
        return RoundToInt(level * ((originAttack + originAttack * crit) * (attackInterval + 1)));
    }
};

struct Reflect {
    LEVEL_FORMULA(float, LifeTime, 0.5f * level)
};

struct Scatter {
    LEVEL_FORMULA(int, BulletCurveNum, level + 1)
    LEVEL_FORMULA(int, EpCost, level)
};

// DamageReduce falls as the level rises, from 0.2 to 0 at level 10, and is negative beyond.
struct Through {
    LEVEL_FORMULA(float, PhysicsCrit, 0.1f * (level + 1))
    LEVEL_FORMULA(float, DamageReduce, 0.2f - 0.02f * level)
};

// In EpRecover, affixFix scales only the level's share: level 2, affixFix 0.5 and an interval of
// 0.5 s give (2 + 2) * 2 = 8.
struct EpAbsorb {
    LEVEL_FORMULA(float, Rate, (0.05f * level + 0.15f) * (param.atkInterval / 1.5f + 1))
    LEVEL_FORMULA_ROUNDED(EpRecover, (2 * level * param.affixFix + 2) * (2 * param.atkInterval + 1))
};

struct Crystal {
    LEVEL_FORMULA(float, Rate, 0.05f * level + 0.75f)
};

struct ShieldToEp {
    LEVEL_FORMULA(int, Ep, 30 * level + 45)
};

struct CounterAttack {
    LEVEL_FORMULA(float, PhysicsCrit, 0.08f * level + 0.02f)
    LEVEL_FORMULA(float, BuffDuration, 5)
    LEVEL_FORMULA(float, DropHpRate, (param.atkInterval / 0.75f + 1) * 0.03f)
};

// Interval reaches 0 at level 6 and SkillCD at level 10, which bounds the level. From level 3 on,
// Duration exceeds SkillCD: 8 s against 7.
struct MagicCircle {
    LEVEL_FORMULA(float, Duration, level + 5)
    LEVEL_FORMULA(float, Interval, 0.6f - 0.1f * level)
    LEVEL_FORMULA(float, SkillCD, 10 - level)
};

struct EnergyBall {
    LEVEL_FORMULA(int, Damage, 5 * level + 5)
    LEVEL_FORMULA(float, SkillCD, 8 - 0.6f * level)
};

struct InverseSpace {
    LEVEL_FORMULA(float, Time, 0.6f * level + 2)
    LEVEL_FORMULA(float, SkillCD, 12 - 0.5f * level)
};

struct InverseSpaceMod {
    LEVEL_FORMULA(float, Time, 0.2f * level + 1)
};

struct Protecter {
    LEVEL_FORMULA(float, Duration, level + 4)
    LEVEL_FORMULA(float, SkillCD, 8 - level)
};

struct Cleaner {
    LEVEL_FORMULA(float, SkillCD, 5 - 0.5f * level)
    LEVEL_FORMULA(float, Crit, 0.1f * level + 0.1f)
};

struct CleanerMod {
    LEVEL_FORMULA(float, EpRecoverRate, 0.1f * level + 0.8f)
    LEVEL_FORMULA(float, SkillCD, 12.5f - 0.5f * level)
};

// A fraction, 0.7 at level 2, whereas buffs such as ST_MvSpdPct take whole percentages.
struct LightWeight {
    LEVEL_FORMULA(float, SpeedAddPct, 0.15f * level + 0.4f)
};

struct SuperShield {
    LEVEL_FORMULA(float, ExploreDamageRate, 0.5f * level + 1)
};

struct PetProtect {
    LEVEL_FORMULA(int, Attack, level + 1)
};

// Inside Formula this name hides the namespace Tessar::Carrier, so the parameter's type is written
// in full.
struct Carrier {
    // Extra attack of a vehicle that the hero boards, from all his weapon parts. Also added to the hero's attack.
    static int CarrierAtk(const Tessar::Carrier::CarrierDate& carrier);
};

#undef ELEMENT_EP_COST
#undef LEVEL_FORMULA_ROUNDED
#undef LEVEL_FORMULA

} // namespace Tessar::Formula
