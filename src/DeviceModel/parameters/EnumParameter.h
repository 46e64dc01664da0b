// A number that is one of a list: users enter listed values only.
#pragma once

#include "DeviceModel/parameters/EnumeratedParameter.h"

class CEnumParameter : public CEnumeratedParameter
{
public:
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;

    bool IsPossibleValue(std::uint32_t value) const { return Find(value) != nullptr; }
    Text GetLabelForCurrentValue() const { return GetLabelForValue(GetValueWrapper().GetUInt32()); }
    Text GetHelpForCurrentValue() const { return GetHelpForValue(GetValueWrapper().GetUInt32()); }
    std::uint32_t GetIndexOfCurrentValue() const; // 0 also for a value that is not listed.

protected:
    using CEnumeratedParameter::CEnumeratedParameter;

private:
    bool Allows(std::uint32_t value) const override { return IsPossibleValue(value); }
    std::optional<std::uint32_t> InitialValue() const override;
};
