/*
 * Changes one buff parameter for a single trap by giving it its own copy of the shared, constant
 * group first.
 */
#include "enemies/trap.h"

#include "app/data/affix_config.h"

namespace Tessar {

void Trap::ChangeBuffValue(int buffIndex, int paramIndex, const std::string& paramValue) {
    if (!buffGroup) return;
    auto own = std::make_shared<BuffGroupConfig>(*buffGroup);
    own->buffs.at(buffIndex).params_value.at(paramIndex) = paramValue;
    buffGroup = own;
}

} // namespace Tessar
