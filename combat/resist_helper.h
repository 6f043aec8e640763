#pragma once

#include "combat/damage.h"

namespace Tessar {
struct BuffGroupConfig;
namespace Buff {
class BuffMgr;
}
} // namespace Tessar

namespace Tessar::Battle {

// Elements that a unit doesn't mind. Ordinary enemies reckon their hits with this, and traps ask it.
struct ResistHelper {
    static bool CanDamageForSingleAttr(const Unit& unit, DamageAttr attr);
    static bool IsPositionBuff(const BuffGroupConfig* cfg); // it poisons
    static bool IsBuffResist(const Unit& unit, const BuffGroupConfig* cfg);

    struct Resisted {
        int dmgValue = 0;
        platform::Color color; // of the damage number: the last element that counts
    };
    static Resisted ResistDamageValue(Damage& damage, const Buff::BuffMgr& buffMgr); // of the target
};

} // namespace Tessar::Battle
