// A piece of work for another thread.
#pragma once

class IDecoupledFunctionObject
{
public:
    virtual ~IDecoupledFunctionObject() = default;
    virtual void Execute() = 0;
};
