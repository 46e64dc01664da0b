/*
 * Stores transactions and response codes by number, and adding a number that already exists
 * replaces the earlier entry.
 */
#include "DeviceModel/commands/HARTCommand.h"

#include "DeviceModel/commands/HARTTransaction.h"
#include "platform/Numbers.h"

CHARTCommand::CHARTCommand(std::uint32_t number) : CCommand(NumberToText(number)), m_number(number)
{
    AddTransaction(0);
}

std::uint32_t CHARTCommand::AddTransaction(std::uint32_t number)
{
    // The constructor passes 0 too, so transaction 0 uses up the counter's first value. An
    // explicit number does not advance the counter.
    if (number == 0) number = m_nextTransactionNumber++;
    m_transactions.insert_or_assign(number, std::make_unique<CHARTTransaction>(number));
    return number;
}

void CHARTCommand::AddResponseCode(CHARTResponseCode code)
{
    m_responseCodes.insert_or_assign(code.GetCode(), std::move(code));
}

const CHARTResponseCode* CHARTCommand::FindResponseCode(std::uint32_t code) const
{
    const auto found = m_responseCodes.find(code);
    return found != m_responseCodes.end() ? &found->second : nullptr;
}
