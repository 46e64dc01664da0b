// A connection that can keep a COM reference to the other DTM during a series of requests. Call BeginOptimization()
// before the first request and EndOptimization() after the last one.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
