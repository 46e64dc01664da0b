// A transaction of a HART command, with the response codes that it alone has.
#pragma once

#include "DeviceModel/commands/HARTResponseCode.h"
#include "DeviceModel/commands/Transaction.h"

#include <map>

class CHARTTransaction final : public CTransaction
{
public:
    using CTransaction::CTransaction;

    void AddResponseCode(CHARTResponseCode code);                       // Replaces one of the same number.
    const CHARTResponseCode* GetResponseCode(std::uint32_t code) const; // Null if it has none of its own.

private:
    std::map<std::uint32_t, CHARTResponseCode> m_responseCodes;
};
