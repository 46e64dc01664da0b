// Reads the device's values into the online store (the DTM's copy of these values), and remembers whether the copy is
// up to date. Thread-safe, except for CreateConsistentOnlineDataSet.
#pragma once

#include <cstdint>

// Selects the parameters that CreateConsistentOnlineDataSet reads.
enum class ParametersToRead : std::int32_t
{
    // Only parameters with an IParameterObserver. Currently there are none, because the DTM does not register any
    // observers.
    WithObservers,
    AllReadable
};

class IOnlineConsistencyService
{
public:
    virtual ~IOnlineConsistencyService() = default;

    // Reads the values from the device. Returns false if this fails or is cancelled. Call this only on the command
    // worker thread.
    virtual bool CreateConsistentOnlineDataSet() = 0;

    virtual bool IsOnlineDataSetConsistent() const = 0;
    virtual void SetOnlineDataSetInconsistent() = 0;
    virtual void SetOnlineDataSetConsistent() = 0;

    // Stops CreateConsistentOnlineDataSet after the current parameter has been read. If CreateConsistentOnlineDataSet
    // is not running, cancels the next call instead.
    virtual void CancelConsistencyUpload() = 0;

    virtual ParametersToRead GetReadMode() const = 0;
    virtual void SetReadMode(ParametersToRead mode) = 0;
};
