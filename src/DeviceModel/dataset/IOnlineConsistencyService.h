// Updates the online store and tracks whether its values match the device. Thread-safe, except for
// CreateConsistentOnlineDataSet.
#pragma once

#include <cstdint>

// Selects the parameters that CreateConsistentOnlineDataSet reads.
enum class ParametersToRead : std::int32_t
{
    // Reads only parameters that have an IParameterObserver. The DTM registers no observers, so this currently reads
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

    // Cancels the upload after the current parameter. If no upload is running yet, cancels the next one as soon as it
    // starts.
    virtual void CancelConsistencyUpload() = 0;

    virtual ParametersToRead GetReadMode() const = 0;
    virtual void SetReadMode(ParametersToRead mode) = 0;
};
