#pragma once
// The four clocks. Waits, tweens and timers follow the scaled one unless told otherwise.

#include <cstdint>

namespace platform::time {

int Frame();                // counts up by one at the start of each frame
float Delta();              // scaled game time that this frame covers, seconds
float SinceStart();         // scaled game time since the start, seconds
float UnscaledDelta();      // the frame's length whatever the scale, seconds
float Real();               // real time since the start, that of a sleeping machine included, seconds
int64_t WallMilliseconds(); // Unix time

float Scale();
void SetScale(float scale); // 0 holds game time, physics and animators

inline constexpr int64_t DefaultPhysicsStep = 20'000; // microseconds
int64_t PhysicsStep();                                // microseconds
void SetPhysicsStep(int64_t microseconds);

int TargetFrameRate();
void SetTargetFrameRate(int framesPerSecond);

// Tests: real time and wall clock then move with the frames only.
void HoldRealTime(int64_t wallMilliseconds);
void PassRealTime(float seconds);

// For the engine.
double Exact(); // as SinceStart, without its rounding
void Reset();
void BeginFrame(float seconds);
int TakePhysicsSteps(); // how many are due in this frame

} // namespace platform::time
