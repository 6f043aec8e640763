#include "platform/engine.h"

#include "platform/assets/asset.h"
#include "platform/core/time.h"
#include "platform/scene/frame_lists.h"
#include "platform/scene/scene.h"

namespace platform {

Engine::Engine() { time::Reset(); }

Engine::~Engine() {
    scenes::Reset();
    Routines::Reset();
    FrameLists::Reset();
    FrameBin::Empty();
    assets::Reset();
    FrameBin::Empty(); // the templates' objects
}

void Engine::Frame(float seconds) {
    time::BeginFrame(seconds);
    scenes::FinishLoads();

    FrameLists::RunStarts();
    for (int steps = time::TakePhysicsSteps(); steps > 0; --steps) {
        FrameLists::RunPhysicsSteps();
    }

    FrameLists::RunStarts();
    FrameLists::RunFrames();

    Routines::Resume();
    SceneObject::DestroyDue();

    FrameLists::RunLateFrames();

    Routines::Sweep();
    FrameLists::Sweep();
    FrameBin::Empty();
}

} // namespace platform
