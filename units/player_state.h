#pragma once

namespace Tessar {

// The states of the hero's machines: what his body does, his energy shield, and what the attack button means.
struct PlayerState {
    enum Id {
        NONE, IDLE, PREATTACK, ATTACK, CHANGEWEAPON, SHIFT, STOREFORCE, SKILL, SEARCHTARGET, STOPSEARCH, DIE,
        ShieldNone, ShieldWait, ShiledRecover,
        CommandNone, CommandAttack, CommandHandle,
    };
};

namespace FSM::Player {

// Their triggers, and two parameters in seconds: `PreAttack` and `ShieldWaitTime`.
struct PlayerFSMParam {
    enum Id {
        IsSearch, Idle, AttackDown, AttackUp, AttackAnimEnd, ChangeWeapon, SkillStart, SkillEnd, Shift, Die, Relive,
        ShieldInterrupt, PreAttack, CommandDown, CommandUp, ShieldWaitTime,
    };
};

} // namespace FSM::Player
} // namespace Tessar
