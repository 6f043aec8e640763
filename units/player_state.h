#pragma once

namespace Tessar {

// The states of the hero's machines: his body, energy shield and attack button. SEARCHTARGET and STOPSEARCH are free.
struct PlayerState {
    enum Id {
        NONE,
        IDLE,
        PREATTACK,
        ATTACK,
        CHANGEWEAPON,
        SHIFT,
        STOREFORCE,
        SKILL,
        SEARCHTARGET,
        STOPSEARCH,
        DIE,
        ShieldNone,
        ShieldWait,
        ShiledRecover,
        CommandNone,
        CommandAttack,
        CommandHandle,
    };
};

namespace FSM::Player {

// Their triggers, and two parameters in seconds: `PreAttack` and `ShieldWaitTime`. Nothing sets `IsSearch` yet.
struct PlayerFSMParam {
    enum Id {
        IsSearch,
        Idle,
        AttackDown,
        AttackUp,
        AttackAnimEnd,
        ChangeWeapon,
        SkillStart,
        SkillEnd,
        Shift,
        Die,
        Relive,
        ShieldInterrupt,
        PreAttack,
        CommandDown,
        CommandUp,
        ShieldWaitTime,
    };
};

} // namespace FSM::Player
} // namespace Tessar
