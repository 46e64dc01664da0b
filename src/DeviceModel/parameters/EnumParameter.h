// An enumeration. Users can choose only from a list of values, but the device may send other values.
#pragma once

#include "DeviceModel/parameters/EnumeratedParameter.h"

class CEnumParameter : public CEnumeratedParameter
{
public:
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;

    bool IsPossibleValue(std::uint32_t value) const { return FindPossibleValue(value) != nullptr; }
    Text GetLabelForCurrentValue() const { return GetLabelForValue(GetValueWrapper().GetUInt32()); }
    Text GetHelpForCurrentValue() const { return GetHelpForValue(GetValueWrapper().GetUInt32()); }

    // Returns the index of the current value in GetPossibleValues(). If the value is not in this list, returns 0, which
    // is also the index of the first value.
    std::uint32_t GetIndexOfCurrentValue() const;

protected:
    using CEnumeratedParameter::CEnumeratedParameter;

private:
    bool IsAllowedValue(std::uint32_t value) const override { return IsPossibleValue(value); }
    std::optional<std::uint32_t> GetFallbackDefaultValue() const override;
};
