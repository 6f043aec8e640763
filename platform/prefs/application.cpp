/*
 * Holds the name and version given by Describe, and makes up a device id that is stored with the
 * preferences. Their folder is named by the id unless another is set, so Describe has to run
 * before DeviceId.
 */
#include "platform/prefs/application.h"

#include <SDL_platform.h>
#include <fmt/format.h>
#include <random>

#include "platform/prefs/prefs.h"

namespace platform::application {
namespace {

constexpr char DeviceIdKey[] = "device_id";

std::string id = "game", version = "0";

} // namespace

void Describe(std::string newId, std::string newVersion) {
    id = std::move(newId);
    version = std::move(newVersion);
}

const std::string& Id() { return id; }
const std::string& Version() { return version; }
std::string PlatformName() { return SDL_GetPlatform(); }

std::string DeviceId() {
    auto known = prefs::GetString(DeviceIdKey);
    if (!known.empty()) return known;
    std::random_device source;
    // Eight digits a number, with zeros in front, so an id is 32 hex digits long.
    for (int i = 0; i < 4; ++i) known += fmt::format("{:08x}", source());
    prefs::SetString(DeviceIdKey, known);
    // Written at once, since an id lost in a crash would be replaced by another.
    prefs::Flush();
    return known;
}

} // namespace platform::application
