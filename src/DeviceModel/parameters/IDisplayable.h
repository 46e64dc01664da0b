// What users see of a parameter, and what they enter.
#pragma once

#include "platform/Text.h"

class IDisplayable
{
public:
    virtual ~IDisplayable() = default;

    virtual Text GetEngineeringValue() const = 0;

    // False, with the reason in `error`, if the text is no value for this parameter; nothing has changed then.
    virtual bool SetFromEngineeringValue(std::u16string_view text, Text& error) = 0;

    virtual Text GetUnit() const = 0;

    // Keys of the language file.
    virtual const Text& GetHelp() const = 0;
    virtual const Text& GetLabel() const = 0;
};
