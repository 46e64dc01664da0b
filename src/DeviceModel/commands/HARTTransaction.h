// One transaction of a HART command. Response codes defined for the transaction override those defined for the command.
#pragma once

#include "DeviceModel/commands/HARTResponseCode.h"
#include "DeviceModel/commands/Transaction.h"

#include <map>

class CHARTTransaction final : public CTransaction
{
public:
    using CTransaction::CTransaction;

    void AddResponseCode(CHARTResponseCode code); // Replaces an existing entry for the code.

    // Returns null if this transaction does not define the code. In that case, try CHARTCommand::FindResponseCode().
    const CHARTResponseCode* GetResponseCode(std::uint32_t code) const;

private:
    std::map<std::uint32_t, CHARTResponseCode> m_responseCodes;
};
