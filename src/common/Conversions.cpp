#include "common/Conversions.h"

#include "platform/Format.h"

#include <algorithm>
#include <stdexcept>

namespace {
bool ParseBool(std::u16string_view text, std::u16string_view yes, std::u16string_view no)
{
    if (text == u"1" || text == yes) return true;
    if (text == u"0" || text == no || text.empty()) return false;
    throw std::runtime_error("Input format is not valid");
}
} // namespace

Text CConversions::variant_bool_to_string(VARIANT_BOOL value)
{
    return variant_bool_to_bool(value) ? u"VARIANT_TRUE" : u"VARIANT_FALSE";
}

bool CConversions::to_bool(std::u16string_view text) { return ParseBool(text, u"true", u"false"); }
bool CConversions::to_bool_uppercase(std::u16string_view text) { return ParseBool(text, u"TRUE", u"FALSE"); }

std::int8_t CConversions::to_char(std::u16string_view text, int base) { return ParseNumber<std::int8_t>(text, base); }
std::uint8_t CConversions::to_uchar(std::u16string_view text, int base)
{
    return ParseNumber<std::uint8_t>(text, base);
}
std::int16_t CConversions::to_short(std::u16string_view text, int base)
{
    return ParseNumber<std::int16_t>(text, base);
}
std::uint16_t CConversions::to_ushort(std::u16string_view text, int base)
{
    return ParseNumber<std::uint16_t>(text, base);
}
std::int32_t CConversions::to_int(std::u16string_view text, int base) { return ParseNumber<std::int32_t>(text, base); }
std::uint32_t CConversions::to_uint(std::u16string_view text, int base)
{
    return ParseNumber<std::uint32_t>(text, base);
}
std::int32_t CConversions::to_long(std::u16string_view text, int base) { return ParseNumber<std::int32_t>(text, base); }
std::uint32_t CConversions::to_ulong(std::u16string_view text, int base)
{
    return ParseNumber<std::uint32_t>(text, base);
}

Text CConversions::double_to_string(double value) { return Format(u"%.18g", value); }

Text CConversions::double_to_fixed_string(double value, int decimals)
{
    return Format(Format(u"%%.%df", std::clamp(decimals, 0, 999)), value);
}

std::int32_t CConversions::to_long_prefix(std::u16string_view text, std::size_t& numberLength, int base)
{
    const auto number = ParseNumberPrefix<std::int32_t>(text, base);
    numberLength = number.length;
    return number.value;
}

double CConversions::to_double_prefix(std::u16string_view text, std::size_t& numberLength)
{
    const auto number = ParseNumberPrefix<double>(text);
    numberLength = number.length;
    return number.value;
}

Text CConversions::datetime_to_string(const Clock::LocalTime* time, bool withTime)
{
    if (!time) throw std::invalid_argument("Input is empty");
    Text date = Format(u"%04d-%02d-%02d", time->year, time->month, time->day);
    if (!withTime) return date;
    return date + Format(u"T%02d:%02d:%02d.%03d", time->hour, time->minute, time->second, time->millisecond);
}

Text CConversions::to_hex_string(const std::uint8_t* bytes, std::size_t length)
{
    if ((bytes == nullptr) != (length == 0)) throw std::invalid_argument("Input values are inconsistent");
    constexpr std::u16string_view digits = u"0123456789ABCDEF";
    Text text;
    text.reserve(2 * length);
    for (std::size_t i = 0; i < length; ++i) {
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 0x0F];
    }
    return text;
}

std::vector<std::uint8_t> CConversions::to_byte_array(std::u16string_view text, bool removeBlanks)
{
    if (removeBlanks) return to_byte_array(remove_blanks(text), false);
    if (text.size() % 2 != 0) throw std::invalid_argument("Invalid argument at CConversions::to_byte_array");
    if (text.find_first_not_of(u"0123456789ABCDEFabcdef") != text.npos)
        throw std::runtime_error("Input format is not valid");
    std::vector<std::uint8_t> bytes(text.size() / 2);
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = to_uchar(text.substr(2 * i, 2), 16);
    return bytes;
}

Text CConversions::remove_blanks(std::u16string_view text)
{
    Text result(text);
    std::erase(result, u' ');
    return result;
}

Text CConversions::ip_to_string(std::uint32_t address)
{
    return Format(u"%lu.%lu.%lu.%lu", address >> 24, address >> 16 & 0xFF, address >> 8 & 0xFF, address & 0xFF);
}

std::uint32_t CConversions::to_ip(std::u16string_view text)
{
    if (text.empty()) return 0;
    std::uint32_t address = 0;
    for (int part = 0; part < 4; ++part) {
        // Skip the separator. Any character is accepted, not only a dot.
        if (part > 0) text = text.substr(std::min<std::size_t>(1, text.size()));
        if (text.empty()) throw std::invalid_argument("Invalid IP address");
        std::size_t end = 0;
        const std::int32_t number = to_long_prefix(text, end, 10);
        if (number < 0 || number > 255) throw std::runtime_error("Value is out of range");
        address = address << 8 | static_cast<std::uint32_t>(number);
        text.remove_prefix(end);
    }
    if (!text.empty()) throw std::invalid_argument("Invalid IP address");
    return address;
}
