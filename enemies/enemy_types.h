#pragma once

#include "platform/core/fields.h"

namespace Tessar {

enum class EnemyGrade { Normal, Elite, Boss };
ENUM_NAMES(EnemyGrade, Normal, Elite, Boss)

enum class EnemyMoveType { Stand, FreeMove, NavMove, SpecifyMove, BackMove };
ENUM_NAMES(EnemyMoveType, Stand, FreeMove, NavMove, SpecifyMove, BackMove)

// What one timed action of an attack plan does.
enum class ActionTypeEnum {
    General,
    Bullet,
    Skill,
    Trap,
    Animation,
    ShakeScreen,
    RotateToTarget,
    PlayEffect,
    ChangeMaterial,
    ChangeCameraFieldView,
    GhostShadow,
    SpLightningFx,
};
ENUM_NAMES(ActionTypeEnum, General, Bullet, Skill, Trap, Animation, ShakeScreen, RotateToTarget, PlayEffect,
           ChangeMaterial, ChangeCameraFieldView, GhostShadow, SpLightningFx)

enum class PetType { Normal, Crystal, Bomber, Coil, Tank, WZT };
ENUM_NAMES(PetType, Normal, Crystal, Bomber, Coil, Tank, WZT)

enum class TrapType {
    TriggerEnter, // hurts who enters it
    TriggerCycle, // hurts again and again who stays in it
};
ENUM_NAMES(TrapType, TriggerEnter, TriggerCycle)

enum class TrapLifeCycle { Permanent, LimitedTime };
ENUM_NAMES(TrapLifeCycle, Permanent, LimitedTime)

// Whom a trap or magic circle is for; values may be combined.
enum class TargetType { Enemy = 1, Player = 2, Pet = 4 };
ENUM_NAMES(TargetType, Enemy, Player, Pet)

namespace OpenCity {

// How an enemy enters.
enum class EnemyBorthType {
    RunToPoint,
    JumpToPoint,
    CrawlToPoint,
    DrillToPoint,
    BurroweToPoint,
    Relax,
    Immediately,
    Direct,
};
ENUM_NAMES(EnemyBorthType, RunToPoint, JumpToPoint, CrawlToPoint, DrillToPoint, BurroweToPoint, Relax, Immediately,
           Direct)

} // namespace OpenCity
} // namespace Tessar
