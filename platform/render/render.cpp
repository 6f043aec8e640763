#include "platform/render/render.h"

#include "platform/render/billboards.h"
#include "platform/render/draw2d.h"
#include "platform/render/gpu_textures.h"
#include "platform/render/texture.h"
#include "platform/window/window.h"

namespace platform::render {
namespace {
bool active = false;
}

bool Active() { return active; }
void SetActive(bool on) { active = on; }

void BeginFrame() {
    draw2d::Clear();
    billboards::Clear();
}

void DrawFrame() {}

std::shared_ptr<Texture> Picture() { return nullptr; }

void Reset() {
    active = false;
    draw2d::Reset();
    billboards::Reset();
    GpuTextures::Reset();
}

} // namespace platform::render
