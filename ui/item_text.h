#pragma once

#include <string>

namespace Tessar {

struct ItemCo;
struct ItemVo;

// What an item does, in lines between '|'. Figures come from where the fight takes them: a weapon's begin its text, and
// those that a part's grade changes stand where its row has "{}". Where a weapon is given, a part also tells how much
// more damage it does with it.
struct ItemText {
    static std::string Of(const ItemCo& item);
    static std::string Lines(const ItemCo& item, const ItemVo* weapon = nullptr); // the same, below one another
    static std::string Damage(const ItemCo& weapon);                    // that part alone, or what a pet gives
    static std::string Short(const ItemCo& item, const ItemVo* weapon); // name and first line, for a passing look

    // What a part adds by the second, as fractions of what the weapon does and takes without any.
    struct Gain {
        float damage = 0; // when all that it shoots strikes
        float energy = 0;
    };
    static Gain GainOf(const ItemCo& part, const ItemCo& weapon);
};

} // namespace Tessar
