// Call BeginOptimization() before a series of requests and EndOptimization() after it. Between these calls, the object
// keeps a COM reference to the DTM at the other end of the connection.
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
