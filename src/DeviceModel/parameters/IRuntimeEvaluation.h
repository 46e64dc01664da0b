// Typed access to the value of a parameter, e.g. for calculations in device methods.
#pragma once

class CValueWrapper;

class IRuntimeEvaluation
{
public:
    virtual ~IRuntimeEvaluation() = default;

    virtual CValueWrapper& GetValueWrapper() const = 0;
};
