// Wrap a series of requests in BeginOptimization() and EndOptimization() to keep the COM reference to the other DTM
// between the requests.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
