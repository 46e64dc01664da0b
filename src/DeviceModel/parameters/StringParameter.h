// The base class of string parameters. The derived classes define the encoding and the valid strings.
#pragma once

#include "DeviceModel/parameters/PrimitiveParameter.h"

class CStringParameter : public CPrimitiveParameter
{
public:
    // The maximum number of characters. For bit strings, this is the exact length.
    std::uint32_t GetStringLength() const { return m_length; }

    Text GetEngineeringValue() const override { return GetValueWrapper().GetString(); }
    bool SetFromEngineeringValue(std::u16string_view text, Text& error) override;

    void SetToDefaultValue() override; // Has no effect if the default string is empty or not valid.
    const Text& GetDefaultString() const { return m_defaultString; }

    // Bit strings and packed ASCII strings throw std::invalid_argument if they cannot store `text`.
    virtual void SetDefaultString(Text text) = 0;

protected:
    CStringParameter(ValueType type, Text name, IVirtualMemory& store, std::uint32_t length, std::uint32_t id,
                     std::unique_ptr<CValueWrapper> value);

    virtual bool ValidateString(std::u16string_view text, Text& error) const = 0;
    Text GetLengthErrorText() const;

    Text m_defaultString;

private:
    const std::uint32_t m_length;
};
