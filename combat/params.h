#pragma once
// Parameters of buffs, skills and features are texts in the configuration.

#include <string>
#include <vector>

#include "foundation/debugger.h"
#include "foundation/string_utils.h"

namespace Tessar {

// The parameter at that place. One that is missing or malformed is logged with its owner and counts as 0.
template <class Owner> int ParamInt(const std::vector<std::string>& params, size_t index, const Owner& owner) {
    auto value = index < params.size() ? ReadInt(params[index]) : std::nullopt;
    if (!value) utils::Debugger::LogError("{0}: parameter {1} must be a whole number", owner, index);
    return value.value_or(0);
}
template <class Owner> float ParamFloat(const std::vector<std::string>& params, size_t index, const Owner& owner) {
    auto value = index < params.size() ? ReadFloat(params[index]) : std::nullopt;
    if (!value) utils::Debugger::LogError("{0}: parameter {1} must be a number", owner, index);
    return value.value_or(0);
}

} // namespace Tessar
