#pragma once
// What every projectile, beam and blast does to those it hits.

#include <functional>
#include <vector>

#include "combat/damage.h"
#include "combat/skills/skill_type.h"

namespace Tessar {

class Decorate;
class Unit;

struct Strike {
    // A hit with the offence of its attacker: `nature` is the same without buffs. Criticals are rolled.
    static Battle::Damage MakeDamage(const Battle::DamageProperty& offence, const Battle::DamageProperty& nature,
                                     platform::Ref<Unit> source);

    // The attacker's triggered skills see the hit first. Only a bullet tells of itself, as they may change its flight.
    static void HitUnit(Battle::Damage& damage, Unit& unit, platform::Ref<Bullet> bullet = nullptr);

    // One tick of a beam: all take the same hit. `show` marks where each of them stands.
    static void HitAll(Battle::Damage damage, const std::vector<platform::Ref<Unit>>& units,
                       const std::vector<platform::Ref<Decorate>>& props,
                       const std::function<void(platform::Vector3 position, bool isUnit)>& show);
    // The hero on foot pays for each tick of a beam that he holds, unless it is `free`. Without the energy he stops.
    static bool PayForTick(float cost, bool free = false);

    static bool CanHit(const Decorate& prop);
    static void HitDecorate(Decorate& prop, float force, platform::Ref<Unit> source);
    // Those within reach that can be hit, each with the way there. What is done to one may break others.
    static void EachDecorate(platform::Vector3 from, float reach,
                             const std::function<void(Decorate& prop, platform::Vector3 way)>& action);
};

} // namespace Tessar
