// The texts that the user interfaces show for a parameter: its value, unit, label and help.
#pragma once

#include "platform/Text.h"

class IDisplayable
{
public:
    virtual ~IDisplayable() = default;

    virtual Text GetEngineeringValue() const = 0;

    // Parses the text that the user has entered, and sets the value. If the text is not valid, returns false, stores
    // the reason in `error`, and does not change the value.
    virtual bool SetFromEngineeringValue(std::u16string_view text, Text& error) = 0;

    virtual Text GetUnit() const = 0;

    // Return keys in the language file, not the texts themselves.
    virtual const Text& GetHelp() const = 0;
    virtual const Text& GetLabel() const = 0;
};
