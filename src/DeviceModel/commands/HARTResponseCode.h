// Describes a HART response code: its type, and the text that explains the code to the user.
#pragma once

#include "platform/Text.h"

#include <cstdint>

enum class ResponseCodeType : std::int32_t
{
    Success = 0,
    Warning = 1,
    DataEntryError = 3,
    ModeError = 4,
    MiscellaneousError = 6,

    // Response codes with a type in this range are shown to the user in a message box.
    FirstShownToUser = DataEntryError,
    LastShownToUser = MiscellaneousError,
};

class CHARTResponseCode
{
public:
    CHARTResponseCode(std::uint32_t code, ResponseCodeType type, Text textKey)
        : m_code(code),
          m_type(type),
          m_textKey(std::move(textKey))
    {
    }

    std::uint32_t GetCode() const { return m_code; }
    ResponseCodeType GetResponseCodeType() const { return m_type; }
    const Text& GetTextKey() const { return m_textKey; }

private:
    std::uint32_t m_code;
    ResponseCodeType m_type;
    Text m_textKey;
};
