// Numbers from texts, always in the C locale and always with the same ranges, whatever the machine's `long` holds.
#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string_view>

// 8 to 64 bits, signed or unsigned, and double.
template <typename T>
concept Number = (std::integral<T> && !std::same_as<T, bool>) || std::same_as<T, double>;

// Reads the whole text as a number. White space and one sign may lead, nothing may follow; doubles are decimal only.
// Throws std::invalid_argument ("Input is empty") or std::runtime_error ("Input format is not valid", "Value is out of
// range"). Unsigned numbers refuse a text that begins with "-".
template <Number T>
T ParseNumber(std::u16string_view text);

template <Number T>
struct NumberPrefix
{
    T value;
    std::size_t length; // Code units read, leading white space included.
};

// Reads the number at the start of the text. Throws as ParseNumber does if there is none.
template <Number T>
NumberPrefix<T> ParseNumberPrefix(std::u16string_view text);

// Reads digits as far as they go and never fails: no digits are 0, too many 4294967295, a minus negates modulo 2^32.
std::uint32_t ParseLenient(std::u16string_view text);

// Integers in decimal.
template <Number T>
std::u16string NumberToText(T number);
