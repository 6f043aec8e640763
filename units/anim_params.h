#pragma once

#include <string>

#include "foundation/ordered_map.h"

namespace Tessar {

// What a unit has set in its animator, by parameter name, in the order of the first time.
class AnimParams {
public:
    OrderedMap<std::string, bool> boolParams;
    OrderedMap<std::string, int> intParams;
    OrderedMap<std::string, float> floatParams;

    void SetBool(const std::string& paramName, bool value) { boolParams.Set(paramName, value); }
    void SetInt(const std::string& paramName, int value) { intParams.Set(paramName, value); }
    void SetFloat(const std::string& paramName, float value) { floatParams.Set(paramName, value); }
    void ClearAll() { *this = {}; }
};

} // namespace Tessar
