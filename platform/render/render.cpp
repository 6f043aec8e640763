/*
 * Takes a frame from the lists of things drawn to the window, or to a Texture when somebody asks
 * for one. BeginFrame empties the lists, DrawFrame paints and shows them, and Picture paints the
 * same lists once more and reads the pixels back. Both go through Paint, which makes the painters
 * at first use and draws the world, then the flat things, then the canvas part of the world
 * painter. After an exception there, nothing is painted until Reset.
 */
#include "platform/render/render.h"

#include <GLES3/gl3.h>
#include <SDL_video.h>
#include <algorithm>
#include <cstring>
#include <fstream>
#include <optional>

#include "platform/core/log.h"
#include "platform/render/billboards.h"
#include "platform/render/flat_painter.h"
#include "platform/render/gpu.h"
#include "platform/render/texture.h"
#include "platform/render/world_painter.h"
#include "platform/window/window.h"

namespace platform::render {
namespace {

struct Painters {
    WorldPainter world;
    FlatPainter flat;
    unsigned screen = 0, screenPixels = 0; // stand in for a window
    int width = 0, height = 0;
};

constexpr int UsualQuality = 3;

// Once `failed` is set, Paint returns at once and Picture gives null; only Reset clears it.
bool active = false, failed = false;
int quality = UsualQuality;
std::unique_ptr<Painters> painters;

// Where the finished picture goes: 0 is the window.
unsigned Screen(int width, int height) {
    if (window::Current() == window::Display::Window) return 0;
    // The storage is made anew only when the size changes; the two names are kept for good.
    if (painters->width == width && painters->height == height) return painters->screen;
    painters->width = width;
    painters->height = height;
    if (!painters->screen) {
        glGenFramebuffers(1, &painters->screen);
        glGenRenderbuffers(1, &painters->screenPixels);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, painters->screen);
    glBindRenderbuffer(GL_RENDERBUFFER, painters->screenPixels);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, painters->screenPixels);
    return painters->screen;
}

// Draws the present frame and returns the framebuffer that holds it. Nothing when there is no display, or a driver that
// can't: the game goes on without a picture, and doesn't try again each frame.
std::optional<unsigned> Paint() try {
    if (window::Current() == window::Display::None || failed) return {};
    int width = static_cast<int>(window::Size().x), height = static_cast<int>(window::Size().y);
    gpu::Sweep();
    if (!painters) painters = std::make_unique<Painters>();
    unsigned screen = Screen(width, height);
    // When the world isn't painted, its counts are set to zero, or DrawCalls and DrawnVertices
    // would go on reporting an earlier frame.
    if (painters->flat.KeepsWorld(window::Size())) painters->world.drawCalls = 0, painters->world.vertices = 0;
    else painters->world.Paint(screen, width, height);
    painters->flat.Paint(screen, width, height);
    painters->world.PaintCanvas(screen, width, height);
    return screen;
} catch (const std::exception& e) {
    log::Error("no picture: {}", e.what());
    failed = true;
    return {};
}

} // namespace

bool Active() { return active; }
void SetActive(bool on) { active = on; }

void BeginFrame() {
    draw2d::Clear();
    billboards::Clear();
}

void DrawFrame() {
    if (window::Current() != window::Display::Window) return; // nobody looks, until Picture is asked for
    // A window that can't be seen gets neither a painting nor a Show.
    if (SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
    Paint();
    window::Show();
}

std::shared_ptr<Texture> Picture() {
    auto screen = Paint(); // again, as a shown window's pixels are gone
    if (!screen) return nullptr;
    int width = static_cast<int>(window::Size().x), height = static_cast<int>(window::Size().y);
    auto picture = std::make_shared<Texture>(width, height);
    std::string pixels(size_t(width) * height * 4, '\0');
    glBindFramebuffer(GL_FRAMEBUFFER, *screen);
    // Rows then follow each other without padding, as the copying below expects.
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // OpenGL hands over the lowest row first and the texture starts at the top: with a height of
    // 3, row 0 comes from row 2.
    for (int y = 0; y < height; ++y) // from the bottom up
        std::memcpy(picture->Pixels() + size_t(y) * width * 4, pixels.data() + size_t(height - 1 - y) * width * 4,
                    size_t(width) * 4);
    // The alpha left in the framebuffer is a by-product of blending; without this the picture
    // could be see-through in places.
    for (size_t i = 3; i < pixels.size(); i += 4) picture->Pixels()[i] = 255;
    return picture;
}

bool SavePicture(const std::string& pngFile) {
    auto picture = Picture();
    auto png = picture ? picture->ToPng() : std::string();
    std::ofstream file(pngFile, std::ios::binary);
    file.write(png.data(), static_cast<std::streamsize>(png.size()));
    // Closing writes out what is still buffered, so the test of `file` below also notices a
    // failure at that point.
    file.close();
    if (!png.empty() && file) return true;
    log::Error("can't write a picture to {}", pngFile);
    return false;
}

int Quality() { return quality; }
void SetQuality(int level) { quality = std::clamp(level, 0, 5); }

// Counts the world's vertices only, while DrawCalls adds those of the flat painter. Both are 0
// before the first painting.
long DrawnVertices() { return painters ? painters->world.vertices : 0; }
int DrawCalls() { return painters ? painters->world.drawCalls + painters->flat.drawCalls : 0; }

void Reset() {
    active = failed = false;
    quality = UsualQuality;
    // The next Paint makes new ones.
    painters = nullptr;
    draw2d::Reset();
    billboards::Reset();
    gpu::Reset();
}

} // namespace platform::render
