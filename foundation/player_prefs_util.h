#pragma once

#include <string>
#include <string_view>

namespace Tessar {

// Stored preferences of the user who is logged in.
struct PlayerPrefsUtil {
    static int GetInt(std::string_view key); // 0 when there is none
    static void SetInt(std::string_view key, int value);
    static std::string GetString(std::string_view key); // "" when there is none
    static void SetString(std::string_view key, std::string_view value);
    static void Clear(); // all of them
};

} // namespace Tessar
