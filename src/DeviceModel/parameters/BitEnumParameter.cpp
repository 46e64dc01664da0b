#include "DeviceModel/parameters/BitEnumParameter.h"

#include <stdexcept>

std::uint32_t CBitEnumParameter::GetValueAtIndex(std::uint32_t index) const
{
    std::uint32_t value = 0;
    if (!GetValueAtIndex(index, value)) throw std::runtime_error("Invalid index");
    return value;
}

BitStatus CBitEnumParameter::GetStatusForValue(std::uint32_t value) const
{
    const CPossibleEnumValue* const found = FindPossibleValue(value);
    return found ? found->status : BitStatus::Error;
}

void CBitEnumParameter::SetStatusForValue(std::uint32_t value, BitStatus status)
{
    if (CPossibleEnumValue* const found = FindPossibleValue(value)) found->status = status;
}
