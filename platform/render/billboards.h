#pragma once
// Small pictures in the world that turn towards the camera: what particles are drawn with.

#include <span>
#include <vector>

#include "platform/core/fields.h"
#include "platform/core/math.h"

namespace platform::billboards {

enum class Picture : uint8_t {
    Glow, // bright in the middle, fading outwards
    Disc, // with a soft edge
    Ring,
    Spark, // a star with four thin rays
    Smoke, // a ragged puff
    Shard, // a small three-cornered splinter
    Square,
    Streak, // a line that fades towards its tail; for long ones
    Flame,
    Star,  // with five corners
    Cross, // a plus sign, for healing
    Bolt,  // a small flash of lightning
};
ENUM_NAMES(Picture, Glow, Disc, Ring, Spark, Smoke, Shard, Square, Streak, Flame, Star, Cross, Bolt)

enum class Blend : uint8_t {
    Alpha, // covers what is behind it
    Add,   // lights it up
};
ENUM_NAMES(Blend, Alpha, Add)

enum class Facing : uint8_t {
    Camera,
    Ground, // lies flat, seen from above
    Along,  // drawn out along `direction`, and turned to the camera about it
};
ENUM_NAMES(Facing, Camera, Ground, Along)

struct Billboard {
    Vector3 position;
    float size = 1; // width in world units
    Color32 color;
    float turn = 0;       // degrees, clockwise as seen
    Vector3 direction{0}; // Facing::Along only: from the tail to the head, as long as the picture is to be
};

// Shows them in this frame's picture; call it again in each frame, at any time up to the late callbacks. The list is
// copied. `layer` is the scene object's, for cameras that leave layers out.
void Draw(std::span<const Billboard> list, Picture picture, Blend blend, Facing facing = Facing::Camera, int layer = 0);

// False when nobody will see it.
bool Active();

// For the renderer: what was drawn since the frame began, for each way of blending.
struct Item {
    Billboard billboard;
    Picture picture;
    Facing facing;
};
struct Run { // neighbours in the list that are on the same layer
    int first, count, layer;
};
struct List {
    std::vector<Item> items;
    std::vector<Run> runs;
};
const List& Drawn(Blend blend);
void Clear();
void Reset();

} // namespace platform::billboards
