/*
 * Starts the platform's crash reporter, if there is one, and gives it a callback that describes
 * the machine. The callback keeps nothing between calls: it asks for device and window size each
 * time it runs.
 */
#include "services/crash_report_sdk.h"

#include <fmt/format.h>

#include "build_settings.h"
#include "platform/outside/device.h"
#include "platform/prefs/application.h"
#include "platform/window/window.h"

namespace Tessar {

using platform::outside::crashReporter;

void CrashReportSdk::Init() {
    // A platform without a reporter leaves the pointer null, and the game goes on without reports.
    if (!crashReporter) return;
    platform::outside::CrashReporter::Settings settings;
    settings.appId = BuildSettings::CrashReportAppId;
#ifndef NDEBUG
    settings.debug = true;
#endif
    // The handler has to be in the settings before Start receives them.
    settings.extras = &MyLogCallbackExtrasHandler;
    crashReporter->Start(settings);
}

platform::outside::Attributes CrashReportSdk::MyLogCallbackExtrasHandler() {
    if (crashReporter) crashReporter->Log("extra handler");
    auto device = platform::Device::Describe();
    // The casts drop fractions, so a window of 1920.0 by 1080.0 is reported as "1920x1080".
    auto screen = platform::window::Size();
    platform::outside::Attributes extras{
        {"ScreenSolution", fmt::format("{}x{}", static_cast<int>(screen.x), static_cast<int>(screen.y))},
        {"deviceModel", device.model},
        {"deviceName", device.name},
        {"deviceType", device.type},
        {"deviceUId", device.id},
        {"gDId", "0"}, // the driver doesn't tell
        {"gDName", device.graphicsName},
        {"gDVdr", device.graphicsVendor},
        {"gDVer", device.graphicsVersion},
        {"gDVdrID", "0"},
        {"graphicsMemorySize", "0"},
        {"systemMemorySize", std::to_string(device.systemMemory)},
        {"EngineVersion", platform::application::Version()},
    };
    if (crashReporter) crashReporter->Log("Package extra data");
    return extras;
}

} // namespace Tessar
