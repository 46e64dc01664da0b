// Typed access to a value, for methods and other code that computes.
#pragma once

class CValueWrapper;

class IRuntimeEvaluation
{
public:
    virtual ~IRuntimeEvaluation() = default;

    virtual CValueWrapper& GetValueWrapper() const = 0;
};
