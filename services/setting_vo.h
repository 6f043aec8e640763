#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/key_value_pair_vo.h"

namespace Tessar {

// The player's settings as the server keeps them. Keys are those of SettingConst, values decimal numbers.
struct SettingVo {
    std::vector<KeyValuePairVo<std::string, std::string>> pairs; // each key once

    KeyValuePairVo<std::string, std::string>* GetPair(std::string_view key); // null when there is none
    std::string Get(std::string_view key);                                   // empty when there is none
    int GetInt(std::string_view key, int defaultValue);                      // also when it is no number
    void Set(std::string_view key, std::string_view value);
    void Clear() { pairs.clear(); }
};

} // namespace Tessar
