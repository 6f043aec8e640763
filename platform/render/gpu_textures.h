#pragma once

namespace platform {

class Texture;

// Textures in the graphics driver's memory, where colours are already multiplied by their opacity. For the renderer.
class GpuTextures {
public:
    // The texture's name in the driver, brought up to date. Leaves it bound.
    static unsigned Take(const Texture& texture);
    static void Release(const Texture& texture); // which is about to end
    static void Sweep();                         // frees the released ones, with the graphics context at hand
    static void Reset();                         // the graphics context is gone, and all names with it
};

} // namespace platform
