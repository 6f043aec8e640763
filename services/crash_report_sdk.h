#pragma once

#include "platform/outside/services.h"

namespace Tessar {

struct CrashReportSdk {
    static void Init();
    static platform::outside::Attributes MyLogCallbackExtrasHandler(); // what each report tells of the machine
};

} // namespace Tessar
