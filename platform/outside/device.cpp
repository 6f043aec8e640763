/*
 * Gathers a description of the machine from Linux system files, POSIX calls and the current OpenGL
 * context.
 */
#include "platform/outside/device.h"

#include <GLES3/gl3.h>
#include <fstream>
#include <unistd.h>

#include "platform/prefs/application.h"

namespace platform {

namespace {

std::string GraphicsText(GLenum what) {
    auto* text = reinterpret_cast<const char*>(glGetString(what)); // null without a picture
    return text ? text : "";
}

} // namespace

Device Device::Describe() {
    Device device;
    std::ifstream product("/sys/class/dmi/id/product_name");
    std::getline(product, device.model);
    // One byte less is offered, so a cut-off name still ends in a zero.
    char host[256] = {};
    if (gethostname(host, sizeof host - 1) == 0) device.name = host;
    device.id = application::DeviceId();
    device.graphicsName = GraphicsText(GL_RENDERER);
    device.graphicsVendor = GraphicsText(GL_VENDOR);
    device.graphicsVersion = GraphicsText(GL_VERSION);
    // 4194304 pages of 4096 bytes give 16384 MB. A failed query yields -1, which the division
    // brings to 0.
    device.systemMemory = static_cast<int>(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024));
    return device;
}

} // namespace platform
