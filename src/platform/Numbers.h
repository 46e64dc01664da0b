// Numbers from texts, always in the C locale and always with the same ranges, whatever the machine's `long` holds.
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

// Reads the whole text as a number. White space and one sign may lead, nothing may follow; doubles are decimal only.
// Throws std::invalid_argument ("Input is empty") or std::runtime_error ("Input format is not valid", "Value is out of
// range"). Unsigned numbers refuse a text that begins with "-".
// Integers may have another base, from 2 to 36; base 16 allows a leading "0x", base 0 goes by it and by a leading 0.
template <Number T>
T ParseNumber(std::u16string_view text, int base = 10);

template <Number T>
struct NumberPrefix
{
    T value;
    std::size_t length; // Code units read, leading white space included.
};

// Reads the number at the start of the text. Throws as ParseNumber does if there is none.
template <Number T>
NumberPrefix<T> ParseNumberPrefix(std::u16string_view text, int base = 10);

// Reads digits as far as they go and never fails: no digits are 0, too many 4294967295, a minus negates modulo 2^32.
std::uint32_t ParseLenient(std::u16string_view text);

// In decimal. For doubles there is Format.
template <Integer T>
Text NumberToText(T number);
