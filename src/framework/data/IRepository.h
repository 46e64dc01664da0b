// Named values that live in the data set, such as the properties of the channels. Names are compared exactly.
#pragma once

#include "platform/Variant.h"

class CStreamWrapper;

class IRepository
{
public:
    virtual ~IRepository() = default;

    virtual void SetItem(std::u16string_view name, const VARIANT& value) = 0;
    virtual Variant GetItem(std::u16string_view name) const = 0; // Throws std::runtime_error for an unknown name.

    virtual void WriteToStream(CStreamWrapper& stream) const = 0;
    virtual void ReadFromStream(CStreamWrapper& stream) = 0; // Items that the stream does not name stay.

    virtual bool IsModified() const = 0;
    virtual void ResetModified() = 0;
};
