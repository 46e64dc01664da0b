// A connection to another DTM. Call BeginOptimization() before a series of requests and EndOptimization() after it. In
// between, the connection keeps a COM reference to the other DTM.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
