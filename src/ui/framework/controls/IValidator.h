// Checks a value that the user has entered in a control.
#pragma once

#include "platform/Variant.h"

class IValidator
{
public:
    virtual ~IValidator() = default;
    virtual bool Validate(const VARIANT& value) = 0;
    virtual Text GetErrorMessage() const = 0; // The message from the last call to Validate. May be empty.
};
