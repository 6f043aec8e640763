#pragma once

#include <string>

namespace platform {

// The machine that the game runs on. Texts are empty, and numbers 0, where it won't tell.
struct Device {
    std::string model, name;
    std::string type = "Desktop";
    std::string id; // always the same; see application::DeviceId
    std::string graphicsName, graphicsVendor, graphicsVersion;
    int systemMemory = 0; // MB

    static Device Describe();
};

} // namespace platform
