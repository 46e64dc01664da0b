// Fills texts such as "0x%04X" from code, parameter tables and language files.
#pragma once

#include "platform/Text.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <variant>

// What a placeholder can take.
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

// Knows %s %d %i %u %x %X %f %e %E %g %G and %%, all numbers also with l or I64, with the flags "-+0 #" and with width
// and precision of up to three digits. The first placeholder takes the first argument, and so on; one whose argument is
// missing or of another kind stays as written, so a pattern from outside can do no harm. Exponents have two digits at
// least. %u and %x show a negative number as its 32 bits, or as 64 if it needs them.
template <typename... Arguments>
Text Format(std::u16string_view pattern, const Arguments&... arguments)
{
    const std::array<FormatArgument, sizeof...(Arguments)> wrapped = {ToFormatArgument(arguments)...};
    return FormatWith(pattern, wrapped);
}
