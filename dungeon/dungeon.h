#pragma once

#include <memory>
#include <vector>

#include "platform/core/ref.h"

namespace Tessar {

struct AffixConfig;

// The run through a dungeon that is being played.
class Dungeon : public platform::Tracked {
public:
    std::vector<std::shared_ptr<const AffixConfig>> affixConfigs; // of the whole run
};

} // namespace Tessar
