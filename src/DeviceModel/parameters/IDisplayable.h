// What the user interfaces show for a parameter: its value, unit, label and help text.
#pragma once

#include "platform/Text.h"

class IDisplayable
{
public:
    virtual ~IDisplayable() = default;

    virtual Text GetEngineeringValue() const = 0;

    // If `text` is not valid, keeps the old value and returns false.
    virtual bool SetFromEngineeringValue(std::u16string_view text, Text& error) = 0;

    virtual Text GetUnit() const = 0;

    // These functions return keys in the language file, not the texts themselves.
    virtual const Text& GetHelp() const = 0;
    virtual const Text& GetLabel() const = 0;
};
