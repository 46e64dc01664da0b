// Makes the online store a consistent picture of the device, and remembers whether it is one. The command worker reads;
// all else may be called by any thread.
#pragma once

#include <cstdint>

// What a consistency upload reads.
enum class ConsistencyReadMode : std::int32_t
{
    WithObservers, // Unless another mode is set. In the multiplexer that is nothing.
    AllReadable
};

class IOnlineConsistencyService
{
public:
    virtual ~IOnlineConsistencyService() = default;

    // Reads the parameters from the device. All open user interfaces follow it. False if it was cancelled or has
    // failed.
    virtual bool CreateConsistentOnlineDataSet() = 0;

    virtual bool IsOnlineDataSetConsistent() const = 0;
    virtual void SetOnlineDataSetInconsistent() = 0;
    virtual void SetOnlineDataSetConsistent() = 0;

    virtual void CancelConsistencyUpload() = 0; // Without one, the next ends before its first parameter.

    virtual ConsistencyReadMode GetReadMode() const = 0;
    virtual void SetReadMode(ConsistencyReadMode mode) = 0;
};
