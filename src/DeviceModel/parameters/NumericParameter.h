// The base class of all numeric parameters. It checks the ranges, scales the value, and converts it from and to text.
// The derived classes define the type of the stored value.
#pragma once

#include "DeviceModel/parameters/NumericOptions.h"
#include "DeviceModel/parameters/PrimitiveParameter.h"

class CNumericParameter : public CPrimitiveParameter
{
public:
    Text GetEngineeringValue() const override;
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override; // Sets the value to 0 if the ranges allow it.

    void AddRange(double lower, double upper) { m_options.Ranges().push_back({lower, upper}); }
    void SetRanges(std::vector<CNumericRange> ranges) { m_options.Ranges() = std::move(ranges); }
    const std::vector<CNumericRange>& GetRanges() const { return m_options.Ranges(); }

    // Change one limit of an existing range. An invalid index has no effect. Exception: if there are no ranges yet,
    // SetLowerRangeAt adds a range without an upper limit.
    void SetLowerRangeAt(double lower, std::uint32_t index);
    void SetUpperRangeAt(double upper, std::uint32_t index);

    bool IsInRanges(double storedValue) const;
    bool IsValueInRange() const { return IsInRanges(GetValueWrapper().GetDouble()); }
    bool HasTypeRange() const; // Returns true if the only range is the full range of the type.

    // Checks the current value. If the value is valid, runs the updater, which may store a message in `error`, and
    // returns true. Otherwise stores GetRangeErrorText in `error` and returns false.
    bool Validate(Text& error);
    Text GetRangeErrorText() const; // Contains the limits of the first range. Empty if there are no ranges.
    Text GetFormatErrorText() const;

    // Return the limits of the first range, scaled and formatted for the user. If there is no range or if the range has
    // no such limit, return the limit of the type, or an empty string for an index.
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
    virtual bool StoreValue(double storedValue) = 0; // Returns false if the value does not fit into the type.

    double ToStoredValue(double entered) const;
    double ToScaledValue(double stored) const;
    Text FormatValue(double scaled) const;
    Text GetLimitText(double CNumericRange::*limit) const;

    const CNumericRange m_typeRange;
    CNumericOptions m_options;
};
