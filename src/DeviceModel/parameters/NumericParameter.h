// A number: its ranges, its scaling and its texts. The types differ in their limits only.
#pragma once

#include "DeviceModel/parameters/NumericOptions.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"

class CNumericParameter : public CPrimitiveParameter
{
public:
    Text GetEngineeringValue() const override;
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override; // 0, if the ranges allow it.

    void AddRange(double lower, double upper) { m_options.Ranges().push_back({lower, upper}); }
    void SetRanges(std::vector<CNumericRange> ranges) { m_options.Ranges() = std::move(ranges); }
    const std::vector<CNumericRange>& GetRanges() const { return m_options.Ranges(); }

    // Change a range that is there; the first lower limit creates the first range.
    void SetLowerRangeAt(double lower, std::uint32_t index);
    void SetUpperRangeAt(double upper, std::uint32_t index);

    bool IsInRanges(double storedValue) const;
    bool IsValueInRange() const { return IsInRanges(GetValueWrapper().GetDouble()); }
    bool HasTypeRange() const; // One range that allows all that the type can hold.

    // Whether the current value is a good one. If not, `error` tells why.
    bool Validate(Text& error);
    Text GetRangeErrorText() const; // Names the first range; empty without one.
    Text GetFormatErrorText() const;

    // The limits of the first range as the user sees them, or those of the type.
    Text GetMinimumText() const;
    Text GetMaximumText() const;

    CNumericOptions& GetOptions() { return m_options; }
    void SetFormat(Text format) { m_options.SetFormat(std::move(format)); }
    void SetEditFormat(Text format) { m_options.SetEditFormat(std::move(format)); }
    void SetScalingFactor(double factor) { m_options.SetScalingFactor(factor); }
    double GetScalingFactor() const { return m_options.GetScalingFactor(); }
    void SetOffset(double offset) { m_options.SetOffset(offset); }
    double GetOffset() const { return m_options.GetOffset(); }

protected:
    CNumericParameter(ValueType type, const CNumericRange& typeRange, Text name, IVirtualMemory& store,
                      std::uint32_t id, std::unique_ptr<CValueWrapper> value);

private:
    virtual bool Store(double storedValue) = 0; // False if the type cannot hold it.

    double ToStoredValue(double entered) const;
    double ToScaledValue(double stored) const;
    Text FormatValue(double scaled) const;
    Text GetLimitText(double CNumericRange::*limit) const;

    const CNumericRange m_typeRange;
    CNumericOptions m_options;
};
