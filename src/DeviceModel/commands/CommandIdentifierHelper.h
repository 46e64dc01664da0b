// Parses a command number and a transaction number: <CommandIdentifier commandNumber="" commandTransaction=""/>
#pragma once

#include "platform/Text.h"

#include <cstdint>

class CCommandIdentifierHelper
{
public:
    void ParseCommandIdentifier(std::u16string_view xml); // Throws if an attribute is missing.

    std::uint32_t GetCommandNumber() const { return m_command; }
    std::uint32_t GetCommandTransaction() const { return m_transaction; }

private:
    std::uint32_t m_command = 0;
    std::uint32_t m_transaction = 0;
};
