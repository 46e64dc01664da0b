// A HART command with what its response codes mean. It begins with transaction 0.
#pragma once

#include "DeviceModel/commands/Command.h"
#include "DeviceModel/commands/HARTResponseCode.h"

class CHARTCommand final : public CCommand
{
public:
    explicit CHARTCommand(std::uint32_t number);

    std::uint32_t GetCommandNumber() const { return m_number; }

    std::uint32_t AddTransaction(std::uint32_t number); // 0 takes the next free number. Returns the one it got.

    void AddResponseCode(CHARTResponseCode code);                        // Replaces one of the same number.
    const CHARTResponseCode* FindResponseCode(std::uint32_t code) const; // Null if it is not defined.

private:
    const std::uint32_t m_number;
    std::map<std::uint32_t, CHARTResponseCode> m_responseCodes;
};
