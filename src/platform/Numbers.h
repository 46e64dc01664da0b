// Converts numbers to and from strings. The results depend neither on the locale nor on the size of `long`.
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

// Parses a string that contains a single number. White space is allowed only before the number. Unsigned numbers must
// not begin with "-". Doubles must be decimal.
//
// For integers, `base` may be 2 to 36. Base 16 allows a leading "0x". Base 0 detects the base: 16 after "0x", 8 after
// "0", and 10 otherwise.
//
// Throws std::invalid_argument ("Input is empty") or std::runtime_error ("Input format is not valid", "Value is out of
// range").
template <Number T>
T ParseNumber(std::u16string_view text, int base = 10);

template <Number T>
struct NumberPrefix
{
    T value;
    std::size_t length; // The number of code units read, including leading white space.
};

// Reads a number at the start of the string and ignores the rest. Throws the same exceptions as ParseNumber.
template <Number T>
NumberPrefix<T> ParseNumberPrefix(std::u16string_view text, int base = 10);

// Reads the decimal number at the start of the string and ignores the rest. Never fails: returns 0 if there is no
// number, and 4294967295 if the number is too large. Negative numbers wrap around: "-1" becomes 4294967295.
std::uint32_t ParseUnsignedOrZero(std::u16string_view text);

// For doubles, use Format.
template <Integer T>
Text NumberToText(T number);
