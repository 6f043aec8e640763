#pragma once
// What to call the keys, for texts that name them.

#include <string>
#include <string_view>

namespace platform::input {

// The first key of the keyboard that is bound to a button, as it is labelled; empty when there is none.
std::string KeyOf(std::string_view name);

bool KeyboardPlays(); // no finger has touched the screen since a key went down

} // namespace platform::input
