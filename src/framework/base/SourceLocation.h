// A location in the source code, for exceptions and log records, such as "CLamp::TurnOn (src/framework/Lamp.cpp:12)".
// If a function has a parameter of this type, pass only the name of your own function. The file and the line are added
// automatically:
//
//     throw CBaseException(u"CLamp::TurnOn", BaseErrorCode::InvalidIndex, u"12");
//
// If your function needs its name several times, store the name and not a SourceLocation, otherwise all locations get
// the same line number:
//
//     constexpr auto here = u"CLamp::TurnOn";
//
// Readers of the logs know these names. Keep the name when you move code to another function, even if the old function
// no longer exists.
#pragma once

#include "platform/Text.h"

#include <source_location>

class SourceLocation // Use this class only for parameters, because it does not copy the text.
{
public:
    SourceLocation(const char16_t* function, std::source_location place = std::source_location::current())
        : m_text(function),
          m_fileAndLine(place),
          m_hasFileAndLine(true)
    {
    }

    // For a `text` that is already a complete location or trace. No file or line is added.
    SourceLocation(std::u16string_view text) : m_text(text) {}
    SourceLocation(const Text& text) : m_text(text) {}

    Text ToText() const;

private:
    std::u16string_view m_text;
    std::source_location m_fileAndLine;
    bool m_hasFileAndLine = false;
};
