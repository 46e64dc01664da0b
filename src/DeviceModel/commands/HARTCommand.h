// A HART command, with the response codes that the device can return for it.
#pragma once

#include "DeviceModel/commands/Command.h"
#include "DeviceModel/commands/HARTResponseCode.h"

class CHARTCommand final : public CCommand
{
public:
    explicit CHARTCommand(std::uint32_t number); // Creates transaction 0.

    std::uint32_t GetCommandNumber() const { return m_number; }

    // Adds or replaces a transaction, and returns its number. Pass 0 to assign the next number.
    std::uint32_t AddTransaction(std::uint32_t number);

    // Response codes that apply to all transactions. A transaction can override them (see CHARTTransaction).
    void AddResponseCode(CHARTResponseCode code);
    const CHARTResponseCode* FindResponseCode(std::uint32_t code) const;

private:
    const std::uint32_t m_number;
    std::map<std::uint32_t, CHARTResponseCode> m_responseCodes;
};
