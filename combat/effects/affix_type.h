#pragma once

#include "platform/core/fields.h"

namespace Tessar {

// The kinds of unit that an affix is for; values may be combined.
enum class AffectTarget { Player = 1, Pet = 2, Monster = 4 };
ENUM_NAMES(AffectTarget, Player, Pet, Monster)

// What the affixes of a run change beyond buffs and skills.
enum class AffixFeatureType {
    AddRoomCount = 1,                // rooms
    Shield = 2,                      // enemies have an energy shield
    BombDeathBulletCurve = 3,        // bullet curve that a dying enemy fires
    HpLimit = 4,                     // percent
    MvSpdLimit = 5,                  // percent
    ShopPrice = 6,                   // percent
    DropEnergyPlus = 7,              // energy
    HpAutoRecover = 8,               // seconds for each hit point
    EpAutoRecover = 9,               // seconds for each energy
    ShieldRecoverTime = 10,          // seconds
    PartLevelChange = 11,            // levels
    ReliveTimesChange = 12,          // revives
    CharSkillDurationChangePct = 13, // percent of the cooldown
    GoldDropMultiply = 14,           // factor
    MonsterDropItemCountChange = 15,
    BossDropItemCountChange = 16,
    BossDropWeaponQuality = 17,
    AddWaterCoolderRoom = 18,
    AddChallengeRoom = 19,
    AddFoodRoom = 20,
    AddShieldRoom = 21,
    AddCrateSelectRoom = 22,
    AddShopRoom = 23,
    AddGambleRoom = 24,
    AwardWeaponWhenCopyComplete = 25,
    AwardPartWhenCopyComplete = 26,
};
ENUM_NAMES(AffixFeatureType, AddRoomCount, Shield, BombDeathBulletCurve, HpLimit, MvSpdLimit, ShopPrice, DropEnergyPlus,
           HpAutoRecover, EpAutoRecover, ShieldRecoverTime, PartLevelChange, ReliveTimesChange,
           CharSkillDurationChangePct, GoldDropMultiply, MonsterDropItemCountChange, BossDropItemCountChange,
           BossDropWeaponQuality, AddWaterCoolderRoom, AddChallengeRoom, AddFoodRoom, AddShieldRoom, AddCrateSelectRoom,
           AddShopRoom, AddGambleRoom, AwardWeaponWhenCopyComplete, AwardPartWhenCopyComplete)

namespace Battle::Affix {

// Decides which values of an affix grow with its level.
enum class AffixType {
    None,
    Fire,
    Ice,
    Poison,
    Lightning,
    ElementEasyHurt,
    Reflect,
    Scatter,
    Through,
    EpAbsorb,
    Crystal,
    ShieldToEp,
    CounterAttack,
    MagicCircle,
    EnergyBall,
    InverseSpace,
    InverseSpaceMod,
    Protector,
    CloseRebound,
    Cleaner,
    CleanerMod,
    LightPack,
    SuperShield,
    RangeScale,
    PetProtect,
    DamageGaiZhuang,
    SpeedGaiZhuang,
    EpMax = 1000,
};
ENUM_NAMES(AffixType, None, Fire, Ice, Poison, Lightning, ElementEasyHurt, Reflect, Scatter, Through, EpAbsorb, Crystal,
           ShieldToEp, CounterAttack, MagicCircle, EnergyBall, InverseSpace, InverseSpaceMod, Protector, CloseRebound,
           Cleaner, CleanerMod, LightPack, SuperShield, RangeScale, PetProtect, DamageGaiZhuang, SpeedGaiZhuang, EpMax)

} // namespace Battle::Affix
} // namespace Tessar
