// Updates the online store, and remembers whether it matches the device. Thread-safe, except for
// CreateConsistentOnlineDataSet.
#pragma once

#include <cstdint>

// Selects the parameters that CreateConsistentOnlineDataSet reads.
enum class ParametersToRead : std::int32_t
{
    // The default: parameters that have an IParameterObserver. The multiplexer has none, so nothing is read.
    WithObservers,
    AllReadable
};

class IOnlineConsistencyService
{
public:
    virtual ~IOnlineConsistencyService() = default;

    // Must be called on the command worker thread. Returns false if the upload from the device fails or is cancelled.
    virtual bool CreateConsistentOnlineDataSet() = 0;

    virtual bool IsOnlineDataSetConsistent() const = 0;
    virtual void SetOnlineDataSetInconsistent() = 0;
    virtual void SetOnlineDataSetConsistent() = 0;

    // Stops the running upload before its next parameter. If no upload is running, the next one stops immediately.
    virtual void CancelConsistencyUpload() = 0;

    virtual ParametersToRead GetReadMode() const = 0;
    virtual void SetReadMode(ParametersToRead mode) = 0;
};
