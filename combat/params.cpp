/*
 * Turns configuration texts into numbers, or nullopt when malformed, and floats back into text.
 */
#include "combat/params.h"

#include <charconv>

namespace Tessar {

namespace {

template <class T> std::optional<T> Read(std::string_view text) {
    // from_chars rejects a leading plus, so it is cut: "+5" reads as 5, while "+-5" stays
    // malformed.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value;
    auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be used up: "5x" fails.
    if (error != std::errc() || stop != text.data() + text.size()) return std::nullopt;
    return value;
}

} // namespace

std::optional<int> ReadInt(const std::string& text) { return Read<int>(text); }
std::optional<float> ReadFloat(const std::string& text) { return Read<float>(text); }

std::string FloatText(float value) {
    char digits[64];
    return {digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr};
}

} // namespace Tessar
