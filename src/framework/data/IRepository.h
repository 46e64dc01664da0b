// Named values that the DTM saves in its data set. The names are case-sensitive.
#pragma once

#include "platform/Variant.h"

class CStreamWrapper;

class IRepository
{
public:
    virtual ~IRepository() = default;

    virtual void SetItem(std::u16string_view name, const VARIANT& value) = 0;
    virtual Variant GetItem(std::u16string_view name) const = 0; // Throws std::runtime_error if the name is unknown.

    virtual void WriteToStream(CStreamWrapper& stream) const = 0;
    virtual void ReadFromStream(CStreamWrapper& stream) = 0; // Keeps existing items that are not in the stream.

    virtual bool IsModified() const = 0;
    virtual void ResetModified() = 0;
};
