#pragma once
// Keyboard, mouse and gamepad as named axes and buttons. "Assets/Settings/Input.asset" says what each name is bound to.
// A name without a binding answers 0 or false; a button's is logged once. What happened during a frame shows in the
// next one.

#include <string_view>

#include "platform/core/math.h"

namespace platform::window {
struct Event;
}

namespace platform::input {

float GetAxis(std::string_view name);    // from -1 to 1, swinging in and out within a moment
float GetAxisRaw(std::string_view name); // without that

bool GetButton(std::string_view name);     // held
bool GetButtonDown(std::string_view name); // went down
bool GetButtonUp(std::string_view name);   // was let go

// The mouse with its left button, or the first finger on the screen; also while it is busy with the user interface.
Vector2 PointerPosition(); // pixels from the lower left corner
bool PointerHeld();
bool PointerDown(); // went down

// For the engine: takes notice of an event; the user interface may have used it up. Then, once in each frame, the step
// of the smoothed axes.
void Apply(const window::Event& event, bool used = false);
void Step(float seconds);
void Reset();

} // namespace platform::input
