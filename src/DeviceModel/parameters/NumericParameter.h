// The base class of numeric parameters. Handles ranges, scaling, and conversion to and from text.
#pragma once

#include "DeviceModel/parameters/NumericOptions.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"

class CNumericParameter : public CPrimitiveParameter
{
public:
    Text GetEngineeringValue() const override;
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override; // Sets the displayed value to 0, unless 0 is out of range.

    void AddRange(double lower, double upper) { m_options.GetRanges().push_back({lower, upper}); }
    void SetRanges(std::vector<CNumericRange> ranges) { m_options.GetRanges() = std::move(ranges); }
    const std::vector<CNumericRange>& GetRanges() const { return m_options.GetRanges(); }

    // These functions have no effect if `rangeIndex` is too large. But if there are no ranges yet, SetLowerRangeAt()
    // adds the first one.
    void SetLowerRangeAt(double lowerLimit, std::uint32_t rangeIndex);
    void SetUpperRangeAt(double upperLimit, std::uint32_t rangeIndex);

    bool IsInRanges(double storedValue) const;
    bool IsValueInRange() const { return IsInRanges(GetValueWrapper().GetDouble()); }

    // Returns true if the only range is the full range of the data type, such as 0 to 255 for an unsigned 8-bit number.
    bool HasTypeRange() const;

    // Returns false and sets `error` if the value is invalid. If the value is valid, updates the data that depends on
    // the value, and returns true. If this update fails, the function still returns true, but may set `error`.
    bool Validate(Text& error);

    Text GetRangeErrorText() const;
    Text GetFormatErrorText() const;

    // May be empty if the user selects the value from a list.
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
    virtual bool StoreValue(double storedValue) = 0; // Returns false if the number does not fit into the data type.

    double ToStoredValue(double entered) const;
    double ToScaledValue(double stored) const;
    Text FormatValue(double scaled) const;
    Text GetLimitText(double CNumericRange::*limit) const;

    const CNumericRange m_typeRange;
    CNumericOptions m_options;
};
