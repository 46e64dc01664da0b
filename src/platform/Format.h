// A type-safe printf for UTF-16 strings. An invalid pattern cannot crash the program.
#pragma once

#include "platform/Text.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <variant>

using FormatArgument = std::variant<std::int64_t, std::uint64_t, double, std::u16string_view>;

// Supports %s %d %i %u %x %X %f %e %E %g %G and %%, with flags, width, precision, and the size prefixes l and I64.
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

// Replaces placeholders such as "%04X" with the arguments. Keeps placeholders that have no matching argument.
template <typename... Arguments>
Text Format(std::u16string_view pattern, const Arguments&... arguments)
{
    const std::array<FormatArgument, sizeof...(Arguments)> wrapped = {ToFormatArgument(arguments)...};
    return FormatWith(pattern, wrapped);
}
