// Base class for the value wrappers of strings. Every string has a fixed size in bytes, and the derived classes define
// its encoding.
#pragma once

#include "DeviceModel/parameters/ValueWrapper.h"

class CTextValueWrapper : public CValueWrapper
{
public:
    Text GetString() const override;

    // Does not change the stored bytes if the text up to the first NUL is the same. Different bytes after the NUL would
    // otherwise count as a change by the user.
    void SetString(std::u16string_view text) override;

protected:
    using CValueWrapper::CValueWrapper;

private:
    virtual Text Decode(std::span<const std::uint8_t> bytes) const = 0;
    virtual std::vector<std::uint8_t> Encode(std::u16string_view text) const = 0; // Must return GetSize() bytes.
};
