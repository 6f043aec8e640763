#pragma once

#include "foundation/fsm.h"

namespace Tessar::FSM {

// A machine and a state that know their unit, which is a T. They stay silent when the state machines' log is on.
template <class T> class UnitFSM : public FSMBase {
public:
    UnitFSM(int id, platform::Ref<T> owner) : Owner(owner) { Id = id; }
    platform::Ref<T> Owner;
};

template <class T> class UnitState : public StateBase {
public:
    UnitState(int id, platform::Ref<T> owner) : Owner(owner) { Id = id; }
    platform::Ref<T> Owner;
};

} // namespace Tessar::FSM
