#pragma once
// Affixes: packaged bonuses of weapons, their parts, pets, enemies and dungeon layers.

#include <memory>
#include <vector>

#include "combat/source_id.h"
#include "platform/core/ref.h"

namespace Tessar {
class Unit;
struct AffixConfig;
} // namespace Tessar

namespace Tessar::Battle::Affix {

// Gives one unit the buffs and skills of a configuration, and takes them back. Above level 0 their values follow from
// the level and, for the hero, from the weapon in hand.
class Affix : public platform::Tracked {
public:
    std::shared_ptr<const AffixConfig> config;
    platform::Ref<Unit> target;
    int level = 0;
    SourceId source; // who gave it

    void OnEnter(); // reckons anew each time
    void OnExit();
};

// The affixes that were given to a unit. Weapons and parts enter and leave theirs themselves.
class AffixManager {
public:
    std::vector<platform::Own<Affix>> Affixs; // in the order in which they were added

    void AddAffix(platform::Own<Affix> affix);
    void RemoveAffix(platform::Ref<Affix> affix);
    void RemoveBySource(SourceId source); // nothing for null
    void DoUpdate() {}
};

} // namespace Tessar::Battle::Affix
