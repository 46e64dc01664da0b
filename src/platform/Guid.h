// The type of interface ids and class ids.
#pragma once

#include "platform/Text.h"

#include <array>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <optional>

struct GUID
{
    std::uint32_t Data1;
    std::uint16_t Data2;
    std::uint16_t Data3;
    std::array<std::uint8_t, 8> Data4;

    friend auto operator<=>(const GUID&, const GUID&) = default;
};

// Parses a GUID in the usual format with hyphens, with or without braces. Case-insensitive.
constexpr std::optional<GUID> ParseGuid(std::u16string_view text)
{
    if (text.size() == 38 && text.front() == u'{' && text.back() == u'}') text = text.substr(1, 36);
    if (text.size() != 36) return std::nullopt;

    std::array<std::uint8_t, 16> bytes{};
    std::size_t digits = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char16_t c = text[i];
        if (i == 8 || i == 13 || i == 18 || i == 23) {
            if (c != u'-') return std::nullopt;
            continue;
        }
        int digit = 0;
        if (c >= u'0' && c <= u'9')
            digit = c - u'0';
        else if (c >= u'a' && c <= u'f')
            digit = c - u'a' + 10;
        else if (c >= u'A' && c <= u'F')
            digit = c - u'A' + 10;
        else
            return std::nullopt;
        bytes[digits / 2] = static_cast<std::uint8_t>(bytes[digits / 2] * 16 + digit);
        ++digits;
    }
    const auto number = [&](std::size_t from, std::size_t count) {
        std::uint32_t value = 0;
        for (std::size_t i = from; i < from + count; ++i)
            value = value << 8 | bytes[i];
        return value;
    };
    GUID guid{number(0, 4), static_cast<std::uint16_t>(number(4, 2)), static_cast<std::uint16_t>(number(6, 2)), {}};
    for (std::size_t i = 0; i < 8; ++i)
        guid.Data4[i] = bytes[8 + i];
    return guid;
}

// Lets you write an id as u"036D1481-387B-11D4-86E1-00E0987270B9"_guid.
consteval GUID operator""_guid(const char16_t* text, std::size_t length) { return ParseGuid({text, length}).value(); }

Text GuidToText(const GUID& guid); // Returns the id in uppercase and with braces.
Text NewGuidText();                // Returns a new random id, in lowercase and without braces.
