// An object that the DTM saves in its data set. Each object is saved as one string.
#pragma once

#include "platform/Text.h"

class IPersistence
{
public:
    virtual ~IPersistence() = default;
    virtual void ReadFromXML(std::u16string_view xml) = 0;
    virtual Text WriteToXML() const = 0;

    // Returns true if the object has changed since it was last saved or loaded. Thread-safe.
    virtual bool IsDirty() const = 0;
    virtual void ResetDirty() = 0;
};
