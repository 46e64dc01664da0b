// A task that CInvokeDecoupler runs on another thread.
#pragma once

class IDecoupledFunctionObject
{
public:
    virtual ~IDecoupledFunctionObject() = default;
    virtual void Execute() = 0;
};
