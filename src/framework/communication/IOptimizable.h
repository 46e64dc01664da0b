// To speed up a series of requests, call BeginOptimization() before the first request and EndOptimization() after the
// last one.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
