/*
 * Evaluates timers and combined conditions. Check changes nothing here; Action runs once the
 * transition is taken and is passed on to each part.
 */
#include "foundation/fsm_condition.h"

#include <algorithm>

#include "foundation/fsm.h"

namespace Tessar::FSM {

// Needs the source state that AddTransition fills in.
bool ConditionTimer::Check(const Transition& transition) const { return transition.From->StateTimer >= _time; }
bool ConditionTimerParam::Check(const Transition& transition) const {
    return transition.From->StateTimer >= _param->Value;
}

bool ConditionAnd::Check(const Transition& transition) const {
    // Stops at the first part that fails; an empty list holds.
    return std::ranges::all_of(_array, [&](auto& part) { return part->Check(transition); });
}
void ConditionAnd::Action() const {
    for (auto& part : _array) part->Action();
}

bool ConditionOr::Check(const Transition& transition) const {
    // Stops at the first part that holds; an empty list never does.
    return std::ranges::any_of(_array, [&](auto& part) { return part->Check(transition); });
}
void ConditionOr::Action() const {
    for (auto& part : _array) part->Action();
}

} // namespace Tessar::FSM
