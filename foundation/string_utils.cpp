/*
 * Reads and writes numbers independently of the locale, and builds texts in a shared buffer that
 * keeps its capacity between uses. Begin empties this buffer, so a text still being built there is
 * lost when Concat or another Begin runs.
 */
#include "foundation/string_utils.h"

#include <fmt/format.h>

namespace Tessar {

namespace {

template <class T> std::optional<T> Read(std::string_view text) {
    // from_chars accepts no plus sign, so one is cut off; "+-5" keeps its plus and is refused.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value;
    auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || stop != text.data() + text.size()) return std::nullopt;
    return value;
}

} // namespace

std::optional<int> ReadInt(std::string_view text) { return Read<int>(text); }
std::optional<float> ReadFloat(std::string_view text) { return Read<float>(text); }

std::string FloatText(float value) {
    char digits[64];
    return {digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr};
}

std::string& StringUtils::Begin() {
    static auto& cache = *new std::string;
    cache.reserve(256);
    cache.clear();
    return cache;
}

std::string StringUtils::End(std::string& sb) {
    std::string text = sb;
    sb.clear();
    return text;
}

std::string StringUtils::TextReplace(std::string_view text, std::string_view oldStr, std::string_view newStr) {
    std::string result(text);
    // An empty oldStr would be found at every position and the loop would never end.
    if (oldStr.empty()) return result;
    // Goes on behind the inserted text, so that replacing "a" with "aa" does not find its own
    // result again.
    for (size_t at = 0; (at = result.find(oldStr, at)) != result.npos; at += newStr.size())
        result.replace(at, oldStr.size(), newStr);
    return result;
}

void StringUtils::PrintIndent(std::string& sb, int indent) {
    for (; indent > 0; --indent) sb += "  ";
}

void StringUtils::Append(std::string& sb, platform::Vector2 vector) {
    sb += '{';
    Append(sb, vector.x);
    sb += ',';
    Append(sb, vector.y);
    sb += '}';
}

void StringUtils::Append(std::string& sb, const Hash& hash) {
    for (uint8_t byte : hash) fmt::format_to(std::back_inserter(sb), "{:02x}", byte);
}

} // namespace Tessar
