// A connection that can be optimized for a series of requests. Calling BeginOptimization before the series and
// EndOptimization after it is optional.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
