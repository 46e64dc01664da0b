#include "DeviceModel/parameters/EnumParameter.h"

bool CEnumParameter::SetFromEngineeringValue(std::u16string_view text, Text& error)
{
    if (!CEnumeratedParameter::SetFromEngineeringValue(text, error)) return false;
    if (GetDataType() == ValueType::EEnum8) SetValueSource(ValueSource::User);
    return true;
}

std::uint32_t CEnumParameter::GetIndexOfCurrentValue() const
{
    const CPossibleEnumValue* const found = FindPossibleValue(GetValueWrapper().GetUInt32());
    return found ? static_cast<std::uint32_t>(found - GetPossibleValues().data()) : 0;
}

std::optional<std::uint32_t> CEnumParameter::GetFallbackDefaultValue() const
{
    if (GetPossibleValues().empty()) return std::nullopt;
    return GetPossibleValues().front().value;
}
