// Updates the online store (the DTM's copy of the device's values). Thread-safe, except for
// CreateConsistentOnlineDataSet.
#pragma once

#include <cstdint>

// Selects the parameters that CreateConsistentOnlineDataSet reads.
enum class ParametersToRead : std::int32_t
{
    // Parameters with an IParameterObserver. Currently, the DTM does not register any observers.
    WithObservers,
    AllReadable
};

class IOnlineConsistencyService
{
public:
    virtual ~IOnlineConsistencyService() = default;

    // Reads the device's values. Returns false on failure or cancellation. Call this only on the command worker thread.
    virtual bool CreateConsistentOnlineDataSet() = 0;

    virtual bool IsOnlineDataSetConsistent() const = 0;
    virtual void SetOnlineDataSetInconsistent() = 0;
    virtual void SetOnlineDataSetConsistent() = 0;

    // Cancels CreateConsistentOnlineDataSet. If no call is running, cancels the next call.
    virtual void CancelConsistencyUpload() = 0;

    virtual ParametersToRead GetReadMode() const = 0;
    virtual void SetReadMode(ParametersToRead mode) = 0;
};
