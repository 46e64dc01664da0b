// A location in the source code, such as "CLamp::TurnOn (src/framework/Lamp.cpp:12)". Pass just the name of your
// function:
//
//     throw CBaseException(u"CLamp::TurnOn", BaseErrorCode::InvalidIndex, u"12");
#pragma once

#include "platform/Text.h"

#include <source_location>

// Do not store a SourceLocation. It only points to its text, which may be gone by the time you read it.
class SourceLocation
{
public:
    // Adds the caller's file and line. Keep the function name when you move code: people search the logs for it.
    SourceLocation(const char16_t* function, std::source_location place = std::source_location::current())
        : m_text(function),
          m_fileAndLine(place),
          m_hasFileAndLine(true)
    {
    }

    // Use these if `text` is already a complete location or trace. They add no file or line.
    SourceLocation(std::u16string_view text) : m_text(text) {}
    SourceLocation(const Text& text) : m_text(text) {}

    Text ToText() const;

private:
    std::u16string_view m_text;
    std::source_location m_fileAndLine;
    bool m_hasFileAndLine = false;
};
