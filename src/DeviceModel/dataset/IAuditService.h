// Sends events to the frame's audit trail, for example when a value in the device has been changed. If the frame cannot
// receive an event, the event is logged and discarded. Thread-safe. No function throws.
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

    // All events must be logged within a transaction. Use the class AuditTransaction to start and stop a transaction.
    // Both functions return false if the frame rejects the request or if this service has not been started.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // Send an event to the frame. `event` must be an XML document created by CAuditTrailEvent. The two functions differ
    // only in the error message that they log if the event cannot be sent.
    virtual void LogEvent(const Text& event) = 0;
    virtual void LogStandardEvent(const Text& event) = 0;

    // Stores an event for a value that the user has entered. The event is not sent yet, because the user may still
    // discard the value. When the changes in the store are applied, call CommitCachedEvents. When they are discarded,
    // call DiscardCachedEvents.
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;

    // Sends the cached events of a store. Must be called within a transaction, otherwise the events are lost.
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;

    // Removes the events of one parameter from the cache and returns them. The caller must log these events after it
    // has written the parameter to the device.
    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
