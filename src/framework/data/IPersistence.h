// An object that lives in the DTM's data set, as a text of its own.
#pragma once

#include "platform/Text.h"

class IPersistence
{
public:
    virtual ~IPersistence() = default;
    virtual void ReadFromXML(std::u16string_view xml) = 0;
    virtual Text WriteToXML() const = 0;

    // Whether it changed since it was last saved or loaded. Any thread may ask.
    virtual bool IsDirty() const = 0;
    virtual void ResetDirty() = 0;
};
