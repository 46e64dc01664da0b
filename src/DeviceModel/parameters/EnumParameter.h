// An enumeration. Users can enter only values from the list of possible values, but a value from the device is accepted
// even if it is not in the list.
#pragma once

#include "DeviceModel/parameters/EnumeratedParameter.h"

class CEnumParameter : public CEnumeratedParameter
{
public:
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;

    bool IsPossibleValue(std::uint32_t value) const { return FindPossibleValue(value) != nullptr; }
    Text GetLabelForCurrentValue() const { return GetLabelForValue(GetValueWrapper().GetUInt32()); }
    Text GetHelpForCurrentValue() const { return GetHelpForValue(GetValueWrapper().GetUInt32()); }

    // Returns the position of the current value in the list of possible values. Returns 0 both for the first possible
    // value and for a value that is not in the list.
    std::uint32_t GetIndexOfCurrentValue() const;

protected:
    using CEnumeratedParameter::CEnumeratedParameter;

private:
    bool IsAllowedValue(std::uint32_t value) const override { return IsPossibleValue(value); }
    std::optional<std::uint32_t> GetFallbackDefaultValue() const override;
};
