#include "DeviceModel/commands/HARTTransaction.h"

void CHARTTransaction::AddResponseCode(CHARTResponseCode code)
{
    m_responseCodes.insert_or_assign(code.GetCode(), std::move(code));
}

const CHARTResponseCode* CHARTTransaction::GetResponseCode(std::uint32_t code) const
{
    const auto found = m_responseCodes.find(code);
    return found != m_responseCodes.end() ? &found->second : nullptr;
}
