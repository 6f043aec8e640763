#pragma once
// What the engine does for the user interface in each frame.

namespace platform::window {
struct Event;
}

namespace platform::ui {

bool TakeEvent(const window::Event& event); // true when the user interface used it, so that the game shouldn't
void EndBrokenDrags();                      // of handlers that were switched off
void Draw();                                // all canvases
void Reset();

// The steps of these.
bool TakePointerEvent(const window::Event& event);
bool TakeKeyEvent(const window::Event& event); // for the field with the focus
void ResetPointers();
void ResetFocus();

} // namespace platform::ui
