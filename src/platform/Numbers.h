// Converts numbers to and from strings. The result does not depend on the locale or the system.
#pragma once

#include "platform/Text.h"

#include <concepts>
#include <cstddef>
#include <cstdint>

template <typename T, typename... Types>
concept OneOf = (std::same_as<T, Types> || ...);

template <typename T>
concept Integer = OneOf<T, std::int8_t, std::int16_t, std::int32_t, std::int64_t, std::uint8_t, std::uint16_t,
                        std::uint32_t, std::uint64_t>;
template <typename T>
concept Number = Integer<T> || std::same_as<T, double>;

// Parses a number. `base` has the same meaning as in strtol(). Throws std::invalid_argument if the string is empty, and
// std::runtime_error for other errors, such as text after the number.
template <Number T>
T ParseNumber(std::u16string_view text, int base = 10);

template <Number T>
struct NumberPrefix
{
    T value;
    std::size_t length; // The number of code units read, including leading white space.
};

// Like ParseNumber(), but accepts any text after the number.
template <Number T>
NumberPrefix<T> ParseNumberPrefix(std::u16string_view text, int base = 10);

// Accepts any text after the number. Returns 4294967295 if the number is too large. Negative numbers wrap around.
std::uint32_t ParseUnsignedOrZero(std::u16string_view text);

// To convert a double, use Format().
template <Integer T>
Text NumberToText(T number);
