#pragma once

namespace platform::log {

// On the console a line that comes again and again stands once every few seconds, with the number of times. This writes
// the numbers that are still open.
void EndRepeats();

} // namespace platform::log
