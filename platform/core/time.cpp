/*
 * Keeps the clocks in one shared state that BeginFrame moves on once a frame. The length it is
 * given becomes the unscaled delta; the scaled one feeds game time and a debt of physics time,
 * which TakePhysicsSteps then pays off in whole steps. Real time comes from the system unless
 * HoldRealTime has stopped it; from then on it advances through BeginFrame and PassRealTime.
 */
#include "platform/core/time.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace platform::time {
namespace {

// Goes on while the machine sleeps, as the server's time does.
double SecondsSinceBoot() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

struct State {
    int frame = 0;
    float delta = 0, unscaledDelta = 0, scale = 1;
    // A double, as a float would lose more and more of each short frame while the sum grows.
    double sinceStart = 0;
    int64_t physicsStep = DefaultPhysicsStep, physicsDebt = 0;
    int targetFrameRate = 30;
    double begin = SecondsSinceBoot();
    bool held = false;
    double heldReal = 0;
    int64_t heldWall = 0;
} state;

} // namespace

int Frame() { return state.frame; }
float Delta() { return state.delta; }
float SinceStart() { return static_cast<float>(state.sinceStart); }
double Exact() { return state.sinceStart; }
float UnscaledDelta() { return state.unscaledDelta; }

float Real() { return static_cast<float>(state.held ? state.heldReal : SecondsSinceBoot() - state.begin); }

int64_t WallMilliseconds() {
    if (state.held) return state.heldWall + std::llround(state.heldReal * 1000);
    using namespace std::chrono;
    return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

float Scale() { return state.scale; }
// A negative scale or NaN fails the comparison and becomes 0, so game time can't run backwards.
void SetScale(float scale) { state.scale = scale > 0 ? scale : 0; }
int64_t PhysicsStep() { return state.physicsStep; }
void SetPhysicsStep(int64_t microseconds) { state.physicsStep = microseconds; }
int TargetFrameRate() { return state.targetFrameRate; }
void SetTargetFrameRate(int framesPerSecond) { state.targetFrameRate = framesPerSecond; }

void HoldRealTime(int64_t wallMilliseconds) {
    state.held = true;
    state.heldReal = 0;
    state.heldWall = wallMilliseconds;
}

void PassRealTime(float seconds) { state.heldReal += seconds; }

// Runs the initialisers again, begin included: real time restarts from now, and a hold ends.
void Reset() { state = {}; }

void BeginFrame(float seconds) {
    ++state.frame;
    state.unscaledDelta = seconds;
    state.delta = seconds * state.scale;
    state.sinceStart += state.delta;
    state.physicsDebt += std::llround(static_cast<double>(state.delta) * 1e6);
    if (state.held) state.heldReal += seconds;
}

int TakePhysicsSteps() {
    // The remainder stays for later frames: with steps of 20,000, frames of 33,000 give one step
    // and leave 13,000, then 46,000 gives two and leaves 6,000.
    auto steps = state.physicsDebt / state.physicsStep;
    state.physicsDebt -= steps * state.physicsStep;
    return static_cast<int>(steps);
}

} // namespace platform::time
