#pragma once

#include <memory>
#include <vector>

#include "platform/core/ref.h"

namespace Tessar {

struct AffixConfig;
namespace Model {
struct DungeonVo;
}

// The run through a dungeon that is being played.
class Dungeon : public platform::Tracked {
public:
    std::shared_ptr<Model::DungeonVo> Data;
    std::vector<std::shared_ptr<const AffixConfig>> affixConfigs; // of the whole run
    int reliveTimes = 0;                                          // revives used in it

    int Difficulty() const;      // 0 for the novice run
    bool HasFixedWeapon() const; // the play mode without changing weapons
    bool IsInCity() const;       // it lies below the open city

    static const std::vector<std::shared_ptr<const AffixConfig>>& CurrentAffixes(); // none outside runs
};

} // namespace Tessar
