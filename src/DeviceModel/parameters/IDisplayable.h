// What the user interfaces show for a parameter: its value, unit, label and help text.
#pragma once

#include "platform/Text.h"

class IDisplayable
{
public:
    virtual ~IDisplayable() = default;

    virtual Text GetEngineeringValue() const = 0;

    // Sets the value to the user's entry. If the entry is invalid, keeps the old value, stores the reason in `error`
    // and returns false.
    virtual bool SetFromEngineeringValue(std::u16string_view text, Text& error) = 0;

    virtual Text GetUnit() const = 0;

    // Both functions return a key in the language file.
    virtual const Text& GetHelp() const = 0;
    virtual const Text& GetLabel() const = 0;
};
