#pragma once
// Graphics without a display.

namespace platform::window {

bool OpenOffscreen(); // false, and a logged error, when no graphics driver offers it
void CloseOffscreen();

} // namespace platform::window
