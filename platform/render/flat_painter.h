#pragma once

#include <vector>

#include "platform/render/draw2d.h"
#include "platform/render/program.h"

namespace platform {

// Draws the lists of draw2d.h over the picture, with OpenGL.
class FlatPainter {
public:
    FlatPainter();
    void Paint(unsigned target, int width, int height);
    int drawCalls = 0; // of the last frame

    // Whether the world, which stands still, lies wholly behind the blurred picture that the last frame made of it. It
    // needn't be drawn then. To be asked before each Paint.
    bool KeepsWorld(Vector2 screen);

private:
    struct Copy {
        unsigned framebuffer = 0, color = 0;
        int width = 0, height = 0;
    };
    void Blur(unsigned target, int width, int height); // into the first of the copies
    std::vector<Copy> copies_;                         // of what lies below, each half as large as the one before
    bool keepsWorld_ = false;
    int hiddenIn_ = -2;   // the last frame that hid a world at rest, on a screen
    Vector2 hiddenOn_{0}; // of this size
    Program program_;
    unsigned vertices_ = 0, indices_ = 0, layout_ = 0;
    std::shared_ptr<Texture> white_;
};

} // namespace platform
