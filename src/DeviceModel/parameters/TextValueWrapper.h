// A value whose bytes are a text in some code. It has a fixed length.
#pragma once

#include "DeviceModel/parameters/ValueWrapper.h"

class CTextValueWrapper : public CValueWrapper
{
public:
    Text GetString() const override;
    void SetString(std::u16string_view text) override; // Does nothing if the text is the same up to its first NUL.

protected:
    using CValueWrapper::CValueWrapper;

private:
    virtual Text Decode(std::span<const std::uint8_t> bytes) const = 0;
    virtual std::vector<std::uint8_t> Encode(std::u16string_view text) const = 0; // As many bytes as the value has.
};
