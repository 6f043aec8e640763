#pragma once
// The colours of the interface by name: content writes "main", or "ink/60" for one that lets 40 % of what is behind
// through. All of them stand in one file, "Prefabs/UI/Colors.json":
//
//     {"colors": {"ink": "#0d1022", "main": "#ffd02a"}, "instead": {"#0000ff": "chosen"}}
//
// "instead" names colours that rules and messages use, and that can't be read on our panels.

#include <optional>
#include <string_view>

#include "platform/core/math.h"

namespace platform::palette {

std::optional<Color> Find(std::string_view text); // by name, or by its parts as "#rrggbb" or "#rrggbbaa"
Color Readable(const Color& color);               // what stands instead of it, with its own opacity
void Reset();

} // namespace platform::palette
