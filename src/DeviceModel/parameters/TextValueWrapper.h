// The base class for reading and writing strings in a store. Derived classes define the encoding.
#pragma once

#include "DeviceModel/parameters/ValueWrapper.h"

class CTextValueWrapper : public CValueWrapper
{
public:
    Text GetString() const override;

    // Stores `text`, unless the stored text is the same. The comparison ignores everything after the first NUL.
    void SetString(std::u16string_view text) override;

protected:
    using CValueWrapper::CValueWrapper;

private:
    virtual Text Decode(std::span<const std::uint8_t> bytes) const = 0;
    virtual std::vector<std::uint8_t> Encode(std::u16string_view text) const = 0; // Must return GetSize() bytes.
};
