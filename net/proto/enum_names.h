#pragma once
// The names of the protocol's enumeration values, for log lines and texts:
//
//     utils::Debugger::LogError("删除邮件失败：{0}", toc.result()); // "删除邮件失败：NoMail"
//     Proto::NameOf(toc.result());                                  // "NoMail"
//
// A value without a name gives its number.

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/field_types.h"

namespace Tessar::Proto {

namespace detail {

// The compiler spells a value out as "...Proto::MailStatusPo::NotGet]", or as a cast number when it has no name.
template <auto Value> constexpr auto Spelled() {
    constexpr std::string_view text = __PRETTY_FUNCTION__;
    constexpr size_t start = text.rfind(':') + 1;
    std::array<char, text.size() - start> name{};
    if (text.find(')', start) == text.npos) text.copy(name.data(), name.size() - 1, start);
    return name;
}
template <auto Value> inline constexpr auto Name = Spelled<Value>();

inline constexpr int Values = 16; // no enumeration has more

} // namespace detail

template <class Enum>
requires std::is_enum_v<Enum> std::span<const platform::EnumName> EnumNamesOf(Enum) {
    static const auto names = []<int... value>(std::integer_sequence<int, value...>) {
        std::vector<platform::EnumName> all{{detail::Name<static_cast<Enum>(value)>.data(), value}...};
        std::erase_if(all, [](auto& known) { return !*known.name; });
        return all;
    }
    (std::make_integer_sequence<int, detail::Values>());
    return names;
}

template <class Enum> std::string NameOf(Enum value) {
    return platform::ValueName(EnumNamesOf(value), static_cast<int>(value));
}

} // namespace Tessar::Proto
