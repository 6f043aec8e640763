#pragma once
// The ways in which an enemy gets about.

#include "units/unit_fsm.h"

namespace Tessar {
class Enemy;
}

namespace Tessar::FSM::Enemy {

struct Stand : UnitState<Tessar::Enemy> {
    void OnEnter() override;
};

// Holds the other ones.
class MoveSubSM : public UnitFSM<Tessar::Enemy> {
public:
    using UnitFSM::UnitFSM;
    void OnUpdate() override;
};

// Follows its way to the target.
struct NavMove : UnitState<Tessar::Enemy> {
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

// Wanders around the target, with its eyes on it.
struct FreeMove : UnitState<Tessar::Enemy> {
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

// Somebody else moves it: an entrance, or the state that lets it back off.
struct SpecifyMove : UnitState<Tessar::Enemy> {
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

} // namespace Tessar::FSM::Enemy
