// Describes a HART command, including the meaning of its response codes. A new command already has transaction 0.
#pragma once

#include "DeviceModel/commands/Command.h"
#include "DeviceModel/commands/HARTResponseCode.h"

class CHARTCommand final : public CCommand
{
public:
    explicit CHARTCommand(std::uint32_t number);

    std::uint32_t GetCommandNumber() const { return m_number; }

    // Adds a transaction and returns its number. If `number` is 0, the new transaction gets the next consecutive
    // number. Replaces an existing transaction with the same number.
    std::uint32_t AddTransaction(std::uint32_t number);

    // The response codes that all transactions of this command have in common. A transaction can define additional
    // codes. AddResponseCode replaces an existing entry for the same code. FindResponseCode returns null if the code is
    // not defined.
    void AddResponseCode(CHARTResponseCode code);
    const CHARTResponseCode* FindResponseCode(std::uint32_t code) const;

private:
    const std::uint32_t m_number;
    std::map<std::uint32_t, CHARTResponseCode> m_responseCodes;
};
