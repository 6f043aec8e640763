#pragma once

#include "platform/core/delegate.h"

namespace Tessar {

// A cooldown in game time that its owner advances.
class CDTimer {
public:
    explicit CDTimer(float duration) : duration(duration) {} // seconds; idle
    void Start(float duration, platform::Action complete = nullptr);
    void DoUpdate(); // once per frame
    bool IsCD() const { return _state == State::Progressing; }
    void Reset(); // idle again, without the action
    void Stop(bool completeAction);

    float progress = 1; // from 0 to 1; 1 when idle
    float duration;     // seconds

private:
    enum class State { Progressing, Done };
    State _state = State::Done;
    float _leftTime = 0;
    platform::Action _completeAction;
};

} // namespace Tessar
