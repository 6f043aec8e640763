#include "platform/engine.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <stdexcept>
#include <thread>

#include "platform/assets/asset.h"
#include "platform/audio/audio.h"
#include "platform/cameras/camera_driver.h"
#include "platform/core/log_repeats.h"
#include "platform/core/time.h"
#include "platform/input/input.h"
#include "platform/physics/physics.h"
#include "platform/prefs/prefs.h"
#include "platform/render/render.h"
#include "platform/scene/frame_lists.h"
#include "platform/scene/layers.h"
#include "platform/scene/scene.h"
#include "platform/tween/tween.h"
#include "platform/ui/ui.h"

namespace platform {

namespace {
volatile std::sig_atomic_t quitting = false; // a signal may set it
}

Engine::Engine(const window::Options& options) {
    time::Reset();
    quitting = false;
    if (window::Open(options)) render::SetActive(options.display != window::Display::None);
    else if (options.display == window::Display::Window)
        throw std::runtime_error("there is no window to play in; --offscreen plays without one");
}

Engine::~Engine() {
    scenes::Reset();
    Routines::Reset();
    tween::Reset();
    FrameLists::Reset();
    audio::Reset();
    physics::Reset();
    layers::Reset();
    FrameBin::Empty();
    input::Reset();
    ui::Reset();
    assets::Reset();
    FrameBin::Empty(); // the templates' objects
    render::Reset();
    window::Close();
    prefs::Reset();
    log::EndRepeats();
}

// Right before the frame, so that a press is answered in it. For who listens it's still the time of the previous one.
static void TakeInput() {
    for (auto& event : window::TakeEvents()) {
        bool used = ui::TakeEvent(event);
        input::Apply(event, used);
    }
    ui::EndBrokenDrags();
    input::Step(time::UnscaledDelta());
}

void Engine::Frame(float seconds) {
    TakeInput();
    time::BeginFrame(seconds);
    render::BeginFrame();
    audio::Update(seconds);
    scenes::FinishLoads();

    FrameLists::RunStarts();
    for (int steps = time::TakePhysicsSteps(); steps > 0; --steps) {
        FrameLists::RunPhysicsSteps();
        physics::Step(static_cast<float>(time::PhysicsStep()) / 1e6f);
    }

    FrameLists::RunStarts();
    FrameLists::RunFrames();

    Routines::Resume();
    tween::Step();
    SceneObject::DestroyDue();
    FrameLists::RunAnimations();

    UpdateCameras();
    FrameLists::RunLateFrames();

    Routines::Sweep();
    FrameLists::Sweep();
    FrameBin::Empty();

    ui::Draw();
    // A scene that goes now is half torn down, and the very first is empty: the picture before it stays that long.
    if (!scenes::ChangesNext()) render::DrawFrame();
}

void Engine::Run() {
    using Clock = std::chrono::steady_clock;
    constexpr double LongestFrame = 0.25; // seconds; after a halt the game goes on where it was
    auto last = Clock::now();
    while (!Quitting()) {
        std::chrono::duration<double> length(1.0 / std::max(time::TargetFrameRate(), 1));
        auto next = last + std::chrono::duration_cast<Clock::duration>(length);
        auto now = Clock::now();
        if (now < next) { // what it oversleeps is taken from the next frame
            std::this_thread::sleep_until(next);
            now = next;
        }
        double passed = std::chrono::duration<double>(now - last).count();
        last = now;
        Frame(static_cast<float>(std::min(passed, LongestFrame)));
    }
}

void Engine::Quit() { quitting = true; }
bool Engine::Quitting() { return quitting || window::QuitAsked(); }

} // namespace platform
