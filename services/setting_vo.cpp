/*
 * Looks settings up by key in a plain list, with GetPair as the one search behind reading and
 * writing.
 */
#include "services/setting_vo.h"

#include <algorithm>

#include "foundation/string_utils.h"

namespace Tessar {

KeyValuePairVo<std::string, std::string>* SettingVo::GetPair(std::string_view key) {
    auto found = std::ranges::find(pairs, key, &KeyValuePairVo<std::string, std::string>::key);
    return found == pairs.end() ? nullptr : &*found;
}

std::string SettingVo::Get(std::string_view key) {
    auto* pair = GetPair(key);
    return pair ? pair->value : std::string();
}

int SettingVo::GetInt(std::string_view key, int defaultValue) { return ReadInt(Get(key)).value_or(defaultValue); }

void SettingVo::Set(std::string_view key, std::string_view value) {
    // Only a key that is not there yet is appended. That may move the pairs in memory, so a
    // pointer from an earlier GetPair must not be kept across it.
    if (auto* pair = GetPair(key)) pair->value = value;
    else pairs.push_back({std::string(key), std::string(value)});
}

} // namespace Tessar
