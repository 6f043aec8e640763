#pragma once

#include <string>

namespace Tessar {

// Nothing calls it yet: atlases are loaded when a sprite first needs them.
struct SpriteAtlasUtil {
    static void Register(const std::string& atlasPath); // its sprites are then found by the file's name and their own
};

} // namespace Tessar
