#pragma once
// The picture of each frame.

#include <memory>
#include <string>

namespace platform {
class Texture;
}

namespace platform::render {

// Whether pictures are made at all. Without a display they are not, and everything drawn is dropped at once, unless a
// test switches this on to look at the lists in draw2d.h and billboards.h.
bool Active();
void SetActive(bool on);

// What is on the screen now; null without a display.
std::shared_ptr<Texture> Picture();
bool SavePicture(const std::string& pngFile); // false, and a logged error, when it can't

// How much effort goes into the picture, from 0, for the weakest phones, to 5. Below 1 there are no shadows, below 2 no
// smooth edges, below 3 nothing shines beyond its edges.
int Quality();
void SetQuality(int level);

// What the last frame cost.
int DrawCalls();
long DrawnVertices();

// For the engine.
void BeginFrame(); // forgets what the last frame drew
void DrawFrame();  // what cameras see, then the interface; after the late callbacks
void Reset();

} // namespace platform::render
