// What a DTM asks of its frame.
#pragma once

class IContainerServices
{
public:
    // Whether the frame agreed.
    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;

protected:
    ~IContainerServices() = default;
};
