// Reports changes to the device's data to the frame's audit trail. Events that cannot be reported are logged and
// discarded. No function throws. Thread-safe.
#pragma once

#include "platform/Text.h"

#include <cstdint>
#include <vector>

class IAuditService
{
public:
    virtual ~IAuditService() = default;

    virtual void StartService() = 0;
    virtual void StopService() = 0;
    virtual bool IsServiceStarted() const = 0;

    // All events must be logged within a transaction (see AuditTransaction.h). Both functions return false if the frame
    // rejects the request or if the service has not been started.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // `event` must be a document that CAuditTrailEvent has created.
    virtual void LogEvent(const Text& event) = 0;
    virtual void LogStandardEvent(const Text& event) = 0;

    // Keeps the event until the changes in the store are committed or discarded, because the user can still discard an
    // entered value.
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;

    // Must be called within a transaction, otherwise the events are lost.
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;

    // Removes the events of one parameter from the cache and returns them. The caller must log the events after the
    // value has been written to the device.
    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
