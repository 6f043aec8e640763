#pragma once

#include "platform/core/fields.h"

namespace Tessar::Buff {

enum class BuffTimeType {
    None,
    LimitedTime, // ends after its duration; the others stay until removed
    Permanent,
};
ENUM_NAMES(BuffTimeType, None, LimitedTime, Permanent)

// What a buff changes. Its parameters are texts in the configuration; percentages are whole numbers.
enum class BuffType {
    None = 0,

    ST_Invincible = 1000,
    ST_InverseSpace = 1001,    // can't be targeted
    ST_EpMax = 1002,           // int: energy
    ST_HpMax = 1003,           // int: hit points
    ST_EsMax = 1004,           // int: energy shield
    ST_EpCost = 1005,          // int: energy for each shot
    ST_ViewRgRate = 1006,      // float: factor on the view range
    ST_AtkSpd = 1007,          // int: percent
    ST_KillDropHpRate = 1008,  // int: percent
    ST_EpRecover = 1009,       // int: energy in each interval inside a recovery circle
    ST_PickUpRg = 1010,        // float: distance
    ST_Protect = 1011,         // takes the next hit
    ST_CloseAtkRebound = 1012, // melee attacks turn enemy bullets back
    ST_CloseAtkDmg = 1013,     // int: attack
    ST_AtkMoveSpd = 1014,      // int: percent
    ST_SuperShield = 1015,
    ST_AtkRg = 1016,    // float: distance
    ST_MvSpdPct = 1017, // int: percent

    ST_AtkNone = 1101,  // int: attack, negative to weaken; the same for each element
    ST_CritNone = 1102, // int, int: percent chance, percent bonus; the same for each element
    ST_ResistNone = 1103,
    ST_AtkFire = 1111,
    ST_CritFire = 1112,
    ST_FireFlag = 1113, // burning
    ST_ResistFire = 1114,
    ST_AtkIce = 1121,
    ST_CritIce = 1122,
    ST_IceSpdDown = 1123, // int: percent
    ST_IceFreeze = 1124,
    ST_ResistIce = 1125,
    ST_AtkPoison = 1131,
    ST_CritPoison = 1132,
    ST_PoisonAmplifyDamage = 1133, // int: percent
    ST_ResistPoison = 1134,
    ST_AtkLightning = 1141,
    ST_CritLightning = 1142,
    ST_LightningStun = 1143,
    ST_ResistLightning = 1144,

    Bullet_Number = 2001,       // int
    Bullet_Lifetime = 2002,     // float: seconds
    Bullet_RandomAngle = 2003,  // int: degrees
    Bullet_FixedAngle = 2004,   // float: degrees
    Bullet_ShockForce = 2005,   // int
    Bullet_IntervalPct = 2006,  // int: percent
    Bullet_DeathCurveId = 2007, // int: bullet curve fired where a bullet ends
    Bullet_Through = 2008,
    Bullet_Follow = 2009,
    Bullet_Reflect = 2010,
};
ENUM_NAMES(BuffType, None, ST_Invincible, ST_InverseSpace, ST_EpMax, ST_HpMax, ST_EsMax, ST_EpCost, ST_ViewRgRate,
           ST_AtkSpd, ST_KillDropHpRate, ST_EpRecover, ST_PickUpRg, ST_Protect, ST_CloseAtkRebound, ST_CloseAtkDmg,
           ST_AtkMoveSpd, ST_SuperShield, ST_AtkRg, ST_MvSpdPct, ST_AtkNone, ST_CritNone, ST_ResistNone, ST_AtkFire,
           ST_CritFire, ST_FireFlag, ST_ResistFire, ST_AtkIce, ST_CritIce, ST_IceSpdDown, ST_IceFreeze, ST_ResistIce,
           ST_AtkPoison, ST_CritPoison, ST_PoisonAmplifyDamage, ST_ResistPoison, ST_AtkLightning, ST_CritLightning,
           ST_LightningStun, ST_ResistLightning, Bullet_Number, Bullet_Lifetime, Bullet_RandomAngle, Bullet_FixedAngle,
           Bullet_ShockForce, Bullet_IntervalPct, Bullet_DeathCurveId, Bullet_Through, Bullet_Follow, Bullet_Reflect)

} // namespace Tessar::Buff
