// Typed access to the value of a parameter, for calculations in device methods and other code.
#pragma once

class CValueWrapper;

class IRuntimeEvaluation
{
public:
    virtual ~IRuntimeEvaluation() = default;

    virtual CValueWrapper& GetValueWrapper() const = 0;
};
