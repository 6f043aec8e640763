#pragma once
// The hero's machines: what his body does, and what the attack button means. See player_state.h.

#include "units/unit_fsm.h"

namespace Tessar {
class Player;
}

namespace Tessar::FSM::Player {

// Standing or running, winding up, attacking, charging, being pushed back, using a skill, lying dead.
class PlayerFSM : public UnitFSM<Tessar::Player> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSMCtrl* ctrl) override;
};

// A press of the attack button is either an attack, for as long as it is held, or one thing done where the hero stands.
class PlayerCommandFSM : public UnitFSM<Tessar::Player> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSMCtrl* ctrl) override;
};

} // namespace Tessar::FSM::Player
