#pragma once

#include "units/unit_fsm.h"

namespace Tessar {
class Unit;
}

namespace Tessar::FSM::Player {

// Gives an energy shield back point by point after a quiet time. ShieldCtrl runs it; every hit and heal sets its
// trigger ShieldInterrupt.
class ShieldFSM : public UnitFSM<Unit> {
public:
    using UnitFSM::UnitFSM;
    void Init(FSMCtrl* ctrl) override;
};

} // namespace Tessar::FSM::Player
