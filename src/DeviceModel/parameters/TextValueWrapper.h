// The base class of the value wrappers for strings. A string always occupies the same number of bytes. The derived
// classes define the encoding.
#pragma once

#include "DeviceModel/parameters/ValueWrapper.h"

class CTextValueWrapper : public CValueWrapper
{
public:
    Text GetString() const override;

    // Has no effect if the current string is the same. Only the characters before the first NUL are compared.
    void SetString(std::u16string_view text) override;

protected:
    using CValueWrapper::CValueWrapper;

private:
    virtual Text Decode(std::span<const std::uint8_t> bytes) const = 0;
    virtual std::vector<std::uint8_t> Encode(std::u16string_view text) const = 0; // Must return GetSize() bytes.
};
