// Can be told that a series of requests begins, and that it is over.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
