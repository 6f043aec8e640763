#pragma once

#include <string>

#include "units/unit.h"

namespace Tessar {

// A thing on the floor that hurts those who step on it.
class Trap : public Unit {
public:
    std::shared_ptr<const BuffGroupConfig> buffGroup; // comes with a hit; null for none

    void ChangeBuffValue(int buffIndex, int paramIndex, const std::string& paramValue); // of this trap only
};

} // namespace Tessar
