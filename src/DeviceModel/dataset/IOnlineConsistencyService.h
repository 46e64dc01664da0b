// Updates the online store, and remembers whether it matches the device. Thread-safe, except for
// CreateConsistentOnlineDataSet.
#pragma once

#include <cstdint>

// Selects the parameters that CreateConsistentOnlineDataSet reads.
enum class ParametersToRead : std::int32_t
{
    // The default: only parameters that have an IParameterObserver. This DTM registers no observers, so it reads
    // nothing.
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

    // Cancels the running upload after the current parameter. If none is running, the next upload is cancelled as soon
    // as it starts, so that a cancel that comes too early is not lost.
    virtual void CancelConsistencyUpload() = 0;

    virtual ParametersToRead GetReadMode() const = 0;
    virtual void SetReadMode(ParametersToRead mode) = 0;
};
