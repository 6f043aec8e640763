#pragma once
// Copies of textures and meshes in the graphics driver's memory. For the renderer, with the graphics context at hand.

#include <vector>

namespace platform {

class Texture;
struct MeshData;

// Colours are already multiplied by their opacity there.
struct GpuTexture {
    unsigned name = 0;
    unsigned context = 0;

    static unsigned Take(const Texture& texture); // its name, brought up to date; leaves it bound
    ~GpuTexture();
};

struct GpuMesh {
    struct Range {
        int first, count; // indices
    };
    unsigned vertices = 0, indices = 0; // buffers
    std::vector<Range> materials;
    unsigned context = 0;

    static const GpuMesh& Take(const MeshData& mesh);
    ~GpuMesh();
};

} // namespace platform

namespace platform::gpu {

void Sweep(); // frees what ended since the last call
void Reset(); // the graphics context is gone, and everything in it

} // namespace platform::gpu
