#pragma once

namespace Tessar {

// The numbers of the shader properties that the game changes.
struct ShaderUtil {
    static void Init(); // once, at the start
    static inline int HitId, ColorId, EnvColorId, DissolveThresholdId, UVId, UVMap, ICON;
};

} // namespace Tessar
