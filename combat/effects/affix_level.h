#pragma once

#include <memory>

#include "combat/formula.h"

namespace Tessar {
struct AffixConfig;
}

namespace Tessar::Battle::Affix {

// A copy of the configuration in which the values that grow with the level, from 1, are filled in.
std::shared_ptr<const AffixConfig> ConfigForLevel(const AffixConfig& config, int level, const PropParam& param);

} // namespace Tessar::Battle::Affix
