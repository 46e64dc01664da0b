// Checks what is entered in a control.
#pragma once

#include "platform/Variant.h"

class IValidator
{
public:
    virtual ~IValidator() = default;
    virtual bool Validate(const VARIANT& value) = 0;
    virtual Text GetErrorMessage() const = 0; // Of the last check; empty if that had nothing to say.
};
