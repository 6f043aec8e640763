#pragma once
// Triangles over the picture of the world: what the user interface is drawn with.
//
// Positions are pixels from the lower left corner of the screen. What is drawn within a frame is shown once, in the
// order of the calls, above all that cameras show; the next frame starts empty. Neighbouring calls with the same
// texture and scissor are joined, so there is no need to gather them first.

#include <optional>
#include <span>

#include "platform/render/texture.h"

namespace platform::draw2d {

struct Vertex {
    Vector2 position; // pixels from the lower left corner
    Vector2 uv{0};    // texture coordinates, (0, 0) is the upper left corner of the texture
    Color32 color;    // multiplies the texture's
};

// False when nobody will see it: then drawing is a waste of time, though it does no harm.
bool Active();
Vector2 ScreenSize(); // pixels; also without a display

// Three indices make a triangle, whichever way round. Without a texture the vertices' colours are shown alone.
void Triangles(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
               std::span<const uint16_t> indices);

// Stands for what lies below, blurred: draw with it to veil the world.
const std::shared_ptr<Texture>& Behind();

// What follows shows only within this part of the screen; none for all of it.
void SetScissor(const std::optional<Rect>& pixels);

// For the renderer: what was drawn since the frame began.
struct Batch {
    std::shared_ptr<Texture> texture;
    std::optional<Rect> scissor;
    int firstIndex, indexCount;
};
struct Lists {
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Batch> batches;
};
const Lists& Drawn();
void Clear();
void Reset();

} // namespace platform::draw2d
