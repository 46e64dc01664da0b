// Call BeginOptimization() before a series of requests and EndOptimization() after it. The COM reference to the other
// DTM is then looked up once instead of for each request.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
