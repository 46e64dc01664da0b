// What the user sees of a parameter: the formatted value, the unit, the label and the help text.
#pragma once

#include "platform/Text.h"

class IDisplayable
{
public:
    virtual ~IDisplayable() = default;

    virtual Text GetEngineeringValue() const = 0;

    // Sets the value from a text that the user has entered. If the text is not valid, returns false, stores the reason
    // in `error`, and does not change the value.
    virtual bool SetFromEngineeringValue(std::u16string_view text, Text& error) = 0;

    virtual Text GetUnit() const = 0;

    // Return language file keys, not translated text.
    virtual const Text& GetHelp() const = 0;
    virtual const Text& GetLabel() const = 0;
};
