// Checks a value that the user entered in a control.
#pragma once

#include "platform/Variant.h"

class IValidator
{
public:
    virtual ~IValidator() = default;
    virtual bool Validate(const VARIANT& value) = 0;
    virtual Text GetErrorMessage() const = 0; // Explains why Validate() returned false. May be empty.
};
