// A text of fixed length. The derived classes know its code and what it may hold.
#pragma once

#include "DeviceModel/parameters/PrimitiveParameter.h"

class CStringParameter : public CPrimitiveParameter
{
public:
    std::uint32_t GetStringLength() const { return m_length; } // Characters, or bits.

    Text GetEngineeringValue() const override { return GetValueWrapper().GetString(); }
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;

    void SetToDefaultValue() override; // Nothing without a default text.
    const Text& GetDefaultString() const { return m_default; }
    virtual void SetDefaultString(Text text) = 0; // Throws std::invalid_argument for what no user may enter.

protected:
    CStringParameter(ValueType type, Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id,
                     std::unique_ptr<CValueWrapper> value);

    virtual bool Check(std::u16string_view text, Text& error) const = 0;
    Text LengthErrorText() const;

    Text m_default;

private:
    const std::uint32_t m_length;
};
