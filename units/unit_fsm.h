#pragma once

#include "foundation/fsm.h"

namespace Tessar::FSM {

// A machine and a state that know their unit, which is a T. They stay silent when the state machines' log is on.
template <class T> struct UnitState : StateBase { platform::Ref<T> Owner; };

template <class T> class UnitFSM : public FSMBase {
public:
    UnitFSM() = default;
    UnitFSM(int id, platform::Ref<T> owner) : Owner(owner) { Id = id; }
    platform::Ref<T> Owner;

    // Makes a state, or a machine within this one, for the same unit.
    template <class S> S* AddState(int id) {
        auto state = platform::Make<S>();
        state->Id = id;
        if constexpr (requires { state->Owner; }) state->Owner = Owner;
        return RegisterState(std::move(state));
    }
};

} // namespace Tessar::FSM
