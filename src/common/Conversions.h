// Converts values to and from strings. Throws std::invalid_argument or std::runtime_error if a string is invalid.
#pragma once

#include "platform/Clock.h"
#include "platform/Numbers.h"
#include "platform/Text.h"
#include "platform/Variant.h"

#include <cstddef>
#include <cstdint>
#include <vector>

class CConversions
{
public:
    // A VARIANT_BOOL is true only if it is VARIANT_TRUE (-1). All other values, even 1, count as false.
    static Text bool_to_string(bool value) { return value ? u"1" : u"0"; }
    static Text variant_bool_to_string(VARIANT_BOOL value);
    static VARIANT_BOOL bool_to_variant_bool(bool value) { return ToVariantBool(value); }
    static bool variant_bool_to_bool(VARIANT_BOOL value) { return value == VARIANT_TRUE; }

    // An empty string counts as false.
    static bool to_bool(std::u16string_view text);           // Accepts "1", "true", "0" and "false".
    static bool to_bool_uppercase(std::u16string_view text); // Accepts "1", "TRUE", "0" and "FALSE".

    static Text char_to_string(std::int8_t value) { return NumberToText(value); }
    static Text uchar_to_string(std::uint8_t value) { return NumberToText(value); }
    static Text int_to_string(std::int32_t value) { return NumberToText(value); }
    static Text uint_to_string(std::uint32_t value) { return NumberToText(value); }
    static Text long_to_string(std::int32_t value) { return NumberToText(value); }
    static Text ulong_to_string(std::uint32_t value) { return NumberToText(value); }
    static Text int64_to_string(std::int64_t value) { return NumberToText(value); }
    static Text uint64_to_string(std::uint64_t value) { return NumberToText(value); }

    static std::int8_t to_char(std::u16string_view text, int base = 10);
    static std::uint8_t to_uchar(std::u16string_view text, int base = 10);
    static std::int16_t to_short(std::u16string_view text, int base = 10);
    static std::uint16_t to_ushort(std::u16string_view text, int base = 10);
    static std::int32_t to_int(std::u16string_view text, int base = 10);
    static std::uint32_t to_uint(std::u16string_view text, int base = 10);
    static std::int32_t to_long(std::u16string_view text, int base = 10);
    static std::uint32_t to_ulong(std::u16string_view text, int base = 10);
    static std::int64_t to_int64(std::u16string_view text) { return ParseNumber<std::int64_t>(text); }
    static std::uint64_t to_uint64(std::u16string_view text) { return ParseNumber<std::uint64_t>(text); }
    static std::int8_t bstr_to_char(BSTR text, int base = 10) { return to_char(View(text), base); }
    static std::uint8_t bstr_to_uchar(BSTR text, int base = 10) { return to_uchar(View(text), base); }

    static Text double_to_string(double value);                     // Up to 18 significant digits.
    static Text double_to_fixed_string(double value, int decimals); // Rounds to `decimals` decimal places.
    static double to_double(std::u16string_view text) { return ParseNumber<double>(text); }

    // These functions parse the number at the start of `text`. For "12 V", `numberLength` is set to 2.
    static std::int32_t to_long_prefix(std::u16string_view text, std::size_t& numberLength, int base = 10);
    static double to_double_prefix(std::u16string_view text, std::size_t& numberLength);

    // Returns "2009-03-05" or "2009-03-05T07:04:09.005".
    static Text datetime_to_string(const Clock::LocalTime* time, bool withTime);

    // Hexadecimal strings have the form "0AFF". For empty input, pass null as `bytes`: to_hex_string() throws if
    // `length` is 0 and `bytes` is not null.
    static Text to_hex_string(const std::uint8_t* bytes, std::size_t length);
    static std::vector<std::uint8_t> to_byte_array(std::u16string_view text, bool removeBlanks);

    static Text remove_blanks(std::u16string_view text);

    // The number for "192.168.0.1" is 0xC0A80001.
    static Text ip_to_string(std::uint32_t address);
    static std::uint32_t to_ip(std::u16string_view text); // Returns 0 for an empty string.
};
