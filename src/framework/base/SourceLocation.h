// A location in the source code, such as "CLamp::TurnOn (src/framework/Lamp.cpp:12)". If a function expects a
// SourceLocation, pass the name of the function that contains the call. The file and line are added automatically:
//
//     throw CBaseException(u"CLamp::TurnOn", BaseErrorCode::NotInitialized);
#pragma once

#include "platform/Text.h"

#include <source_location>

// Use this class only for function parameters, because it does not own its text.
class SourceLocation
{
public:
    // If you move code to another function, keep the old name in `function`, because people search the logs for it.
    SourceLocation(const char16_t* function, std::source_location place = std::source_location::current())
        : m_text(function),
          m_fileAndLine(place),
          m_hasFileAndLine(true)
    {
    }

    // Use these constructors for a string that already contains the file and line, such as the result of
    // CBaseException::GetLocation().
    SourceLocation(std::u16string_view text) : m_text(text) {}
    SourceLocation(const Text& text) : m_text(text) {}

    Text ToText() const;

private:
    std::u16string_view m_text;
    std::source_location m_fileAndLine;
    bool m_hasFileAndLine = false;
};
