#pragma once

#include <array>
#include <charconv>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/core/math.h"

namespace Tessar {

std::optional<int> ReadInt(std::string_view text);     // decimal, with or without sign; nothing when there is more
std::optional<float> ReadFloat(std::string_view text); // the same, with a point
std::string FloatText(float value);                    // the shortest that reads back the same

// Builds texts in one shared buffer. Main thread only. Some of it has no caller yet.
class StringUtils {
public:
    using Hash = std::array<uint8_t, 16>;

    // The parts one after the other: texts, characters, numbers, "{x,y}" for a vector, hexadecimal digits for a hash.
    template <class... Parts> static std::string Concat(const Parts&... parts) {
        std::string& sb = Begin();
        (Append(sb, parts), ...);
        return sb;
    }

    static std::string& Begin();             // the shared buffer, emptied
    static std::string End(std::string& sb); // its text; empties it.

    static std::string TextReplace(std::string_view text, std::string_view oldStr, std::string_view newStr);
    static void PrintIndent(std::string& sb, int indent); // two blanks each

private:
    static void Append(std::string& sb, std::string_view text) { sb += text; }
    static void Append(std::string& sb, char character) { sb += character; }
    static void Append(std::string& sb, platform::Vector2 vector);
    static void Append(std::string& sb, const Hash& hash);
    static void Append(std::string& sb, float number) { sb += FloatText(number); }
    static void Append(std::string& sb, std::integral auto number) {
        char digits[32];
        sb.append(digits, std::to_chars(digits, std::end(digits), number).ptr);
    }
};

} // namespace Tessar
