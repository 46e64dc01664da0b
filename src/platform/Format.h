// A type-safe printf for UTF-16 strings. The patterns, such as "0x%04X", come from the code, parameter tables and
// language files.
#pragma once

#include "platform/Text.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <variant>

// The types of arguments that Format supports.
using FormatArgument = std::variant<std::int64_t, std::uint64_t, double, std::u16string_view>;

Text FormatWith(std::u16string_view pattern, std::span<const FormatArgument> arguments);

template <typename T>
FormatArgument ToFormatArgument(const T& value)
{
    if constexpr (std::convertible_to<const T&, std::u16string_view>) {
        return std::u16string_view(value);
    } else if constexpr (std::floating_point<T>) {
        return static_cast<double>(value);
    } else if constexpr (std::signed_integral<T>) {
        return static_cast<std::int64_t>(value);
    } else {
        static_assert(std::unsigned_integral<T>);
        return static_cast<std::uint64_t>(value);
    }
}

// Replaces the placeholders in `pattern` with the arguments. Supports %s %d %i %u %x %X %f %e %E %g %G and %%, the
// flags "-+0 #", and a width and a precision of up to three digits. Numbers may have the size prefixes l and I64.
//
// The placeholders use the arguments in order. If an argument is missing or has the wrong type, its placeholder stays
// in the text, so it is safe to use patterns from files. Exponents have at least two digits. %u and %x show negative
// numbers as 32-bit values, or as 64-bit values if 32 bits are not enough.
template <typename... Arguments>
Text Format(std::u16string_view pattern, const Arguments&... arguments)
{
    const std::array<FormatArgument, sizeof...(Arguments)> wrapped = {ToFormatArgument(arguments)...};
    return FormatWith(pattern, wrapped);
}
