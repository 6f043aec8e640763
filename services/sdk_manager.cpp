/*
 * Starts the outside services, crash reports first, and makes random ids for guest accounts.
 */
#include "services/sdk_manager.h"

#include <fmt/format.h>
#include <random>

#include "foundation/debugger.h"
#include "services/analytics_sdk.h"
#include "services/crash_report_sdk.h"
#include "services/reward_ad_sdk.h"

namespace Tessar::SDK {

void SDKManager::Init() {
    CrashReportSdk::Init();
    AnalyticsSdk::Init();
    RewardAdSdk::Init();
}

// Four random numbers, each padded to at least eight hex digits, make the id. On failure it is
// empty, which callers must check for.
std::string SDKManager::GetUniqueId() {
    try {
        std::random_device source;
        return fmt::format("{:08x}{:08x}{:08x}{:08x}", source(), source(), source(), source());
    } catch (const std::exception& e) { // the system has no random numbers to give
        utils::Debugger::LogException(e);
        return {};
    }
}

} // namespace Tessar::SDK
