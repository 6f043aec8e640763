#include "foundation/string_utils.h"

#include <fmt/format.h>

namespace Tessar {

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
    if (oldStr.empty()) return result;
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
