#pragma once

#include <string>

namespace Tessar {

struct ItemCo;

// What an item does, in lines between '|'. Figures come from where the fight takes them: a weapon's begin its text, and
// those that a part's grade changes stand where its row has "{}".
struct ItemText {
    static std::string Of(const ItemCo& item);
    static std::string Lines(const ItemCo& item); // the same, below one another
    static std::string Damage(const ItemCo& weapon); // that part alone, or what a pet gives
    static std::string Short(const ItemCo& item); // its name and the first line, for a passing look
};

} // namespace Tessar
