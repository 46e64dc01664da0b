// The base class of enumerations and bit fields. Each possible value, or each bit, has a label.
#pragma once

#include "DeviceModel/parameters/PrimitiveParameter.h"

#include <utility>

enum class BitStatus : std::int32_t
{
    Ok,
    Warning,
    Error,
};

struct CPossibleEnumValue
{
    std::uint32_t value;
    Text labelKey; // A key in the language file.
    Text helpKey;  // A key in the language file.
    BitStatus status = BitStatus::Ok;
};

class CEnumeratedParameter : public CPrimitiveParameter
{
public:
    Text GetEngineeringValue() const override { return GetValueWrapper().GetString(); } // The number, not its label.
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override;
    void SetDefaultValue(std::uint32_t value) { m_defaultValue = value; }

    void AddPossibleValue(std::uint32_t value, Text labelKey, Text helpKey);
    void ClearPossibleValues() { m_possibleValues.clear(); }
    std::uint32_t GetPossibleValueCount() const { return static_cast<std::uint32_t>(m_possibleValues.size()); }
    bool GetValueAtIndex(std::uint32_t index, std::uint32_t& value) const; // Returns false if the index is invalid.

    // GetLabelForValue and GetHelpForValue return a key in the language file, or "UNKNOWN_VALUE" if `value` is not a
    // possible value.
    Text GetLabelForValue(std::uint32_t value) const;
    Text GetHelpForValue(std::uint32_t value) const;

protected:
    using CPrimitiveParameter::CPrimitiveParameter;

    const std::vector<CPossibleEnumValue>& GetPossibleValues() const { return m_possibleValues; }
    const CPossibleEnumValue* FindPossibleValue(std::uint32_t value) const;
    CPossibleEnumValue* FindPossibleValue(std::uint32_t value)
    {
        return const_cast<CPossibleEnumValue*>(std::as_const(*this).FindPossibleValue(value));
    }

private:
    virtual std::uint32_t ParseValue(std::u16string_view text) const = 0; // Throws if `text` is not a valid number.
    virtual void StoreValue(std::uint32_t value) = 0;
    virtual bool IsAllowedValue(std::uint32_t value) const = 0;

    // Used if SetDefaultValue() was not called. Returns nullopt if there is no default value.
    virtual std::optional<std::uint32_t> GetFallbackDefaultValue() const = 0;

    std::vector<CPossibleEnumValue> m_possibleValues;
    std::optional<std::uint32_t> m_defaultValue;
};
