// A number whose values, or bits, have names.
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
    Text label; // Both are keys of the language file.
    Text help;
    BitStatus status = BitStatus::Ok;
};

class CEnumeratedParameter : public CPrimitiveParameter
{
public:
    Text GetEngineeringValue() const override { return GetValueWrapper().GetString(); } // The number.
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;
    void SetToDefaultValue() override;
    void SetDefaultValue(std::uint32_t value) { m_defaultValue = value; }

    void AddPossibleValue(std::uint32_t value, Text label, Text help);
    void ClearPossibleValues() { m_possibleValues.clear(); }
    std::uint32_t GetPossibleValueCount() const { return static_cast<std::uint32_t>(m_possibleValues.size()); }
    bool GetValueAtIndex(std::uint32_t index, std::uint32_t& value) const; // False from the last one on.

    // The keys of the first entry with that value. "UNKNOWN_VALUE" without one: callers compare it, so nobody may
    // translate it before.
    Text GetLabelForValue(std::uint32_t value) const;
    Text GetHelpForValue(std::uint32_t value) const;

protected:
    using CPrimitiveParameter::CPrimitiveParameter;

    const std::vector<CPossibleEnumValue>& PossibleValues() const { return m_possibleValues; }
    const CPossibleEnumValue* Find(std::uint32_t value) const;
    CPossibleEnumValue* Find(std::uint32_t value)
    {
        return const_cast<CPossibleEnumValue*>(std::as_const(*this).Find(value));
    }

private:
    virtual std::uint32_t Parse(std::u16string_view text) const = 0; // Throws if the type cannot hold it.
    virtual void Store(std::uint32_t value) = 0;
    virtual bool Allows(std::uint32_t value) const = 0;
    virtual std::optional<std::uint32_t> InitialValue() const = 0; // Unless a default value is set.

    std::vector<CPossibleEnumValue> m_possibleValues;
    std::optional<std::uint32_t> m_defaultValue;
};
