#pragma once

#include "platform/scene/component.h"

namespace platform {

// Who gets which callback of the frame, in order of creation. For the scene layer and the engine.
struct FrameLists {
    static void Add(Component& component); // when its object is active for the first time
    static void WaitForStart(Component& component);

    static void RunStarts();
    static void RunPhysicsSteps();
    static void RunFrames();
    static void RunAnimations();
    static void RunLateFrames();
    static void Sweep(); // forgets dead components; before the frame's bin is emptied
    static void Reset();

    // This component's per-frame callback runs before all others.
    static void SetFirst(Component& component);

private:
    static bool Runs(const Component* component); // is switched on, and has had its start callback
};

} // namespace platform
