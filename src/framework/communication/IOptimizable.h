// Speeds up a series of requests between BeginOptimization() and EndOptimization().
#pragma once

class IOptimizable
{
public:
    virtual void BeginOptimization() = 0;
    virtual void EndOptimization() = 0;

protected:
    ~IOptimizable() = default;
};
