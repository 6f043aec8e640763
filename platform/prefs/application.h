#pragma once
// What the program can say about itself and the machine it runs on.

#include <string>

namespace platform::application {

void Describe(std::string id, std::string version); // before anything else asks
const std::string& Id();                            // also names the folder of stored data
const std::string& Version();

std::string PlatformName(); // "Linux", "Windows", ...
std::string DeviceId();     // made at random once, then always the same on this machine

} // namespace platform::application
