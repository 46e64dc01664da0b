#include "DeviceModel/commands/Transaction.h"

void CTransaction::AddRequestParameter(std::uint32_t parameter, std::uint32_t mask, std::int32_t unusedIndex)
{
    m_requestItems.push_back({.parameter = parameter, .mask = mask, .unusedIndex = unusedIndex});
}

void CTransaction::AddResponseParameter(std::uint32_t parameter, std::uint32_t mask, std::int32_t unusedIndex)
{
    m_responseItems.push_back({.parameter = parameter, .mask = mask, .unusedIndex = unusedIndex});
}

void CTransaction::AddResponseByte(std::uint8_t fixedByte)
{
    m_responseItems.push_back({.kind = TransactionItemKind::FixedByte, .fixedByte = fixedByte});
}
