/*
 * Counts a cooldown down by frame time and runs an optional action when it ends.
 */
#include "foundation/cd_timer.h"

#include "platform/core/time.h"

namespace Tessar {

void CDTimer::Start(float newDuration, platform::Action complete) {
    progress = 0;
    duration = _leftTime = newDuration;
    _state = State::Progressing;
    _completeAction = std::move(complete);
}

void CDTimer::DoUpdate() {
    if (!IsCD()) return;
    float dt = platform::time::Delta();
    // Tested before the division below, so a duration of 0 ends here. Otherwise 3 seconds left of
    // 4 give a progress of 0.25.
    if (dt >= _leftTime) return Stop(true);
    _leftTime -= dt;
    progress = 1 - _leftTime / duration;
}

void CDTimer::Reset() {
    _state = State::Done;
    progress = 1;
    _leftTime = 0;
}

void CDTimer::Stop(bool completeAction) {
    if (!IsCD()) return;
    // Goes idle before the action runs; done afterwards, it would wipe out a cooldown started by
    // the action.
    Reset();
    platform::Action action = std::exchange(_completeAction, nullptr); // it may start the next cooldown
    if (completeAction && action) action();
}

} // namespace Tessar
