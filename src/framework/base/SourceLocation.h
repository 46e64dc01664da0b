// Where something happened, as traces and log records name it: "CLamp::TurnOn (src/framework/Lamp.cpp:12)". A function
// that takes one is called with the name alone; file and line add themselves:
//
//     throw CBaseException(u"CLamp::TurnOn", BaseErrorCode::InvalidIndex, u"12");
//
// A function that needs its name more than once keeps the name, not a location: each use then names its own line.
//
//     constexpr auto here = u"CLamp::TurnOn";
//
// Logs are read by people who know these names. They stay when code moves, so not each of them is a function of today.
#pragma once

#include "platform/Text.h"

#include <source_location>

class SourceLocation // For arguments only: it borrows its text.
{
public:
    SourceLocation(const char16_t* function, std::source_location place = std::source_location::current())
        : m_text(function),
          m_place(place),
          m_hasPlace(true)
    {
    }

    // A location or a whole trace that is text already.
    SourceLocation(std::u16string_view text) : m_text(text) {}
    SourceLocation(const Text& text) : m_text(text) {}

    Text ToText() const;

private:
    std::u16string_view m_text;
    std::source_location m_place;
    bool m_hasPlace = false;
};
