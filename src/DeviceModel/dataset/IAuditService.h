// Sends events to the frame's audit trail, for example when a value in the device changes. Events that the frame cannot
// receive are logged and discarded. Thread-safe. No function throws.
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

    // Log events only within a transaction. Use AuditTransaction to start and stop it. Both functions return false if
    // the frame rejects the request, or if this service is not started.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // Both functions send an event to the frame. Use CAuditTrailEvent to create its XML document. The functions differ
    // only in the error message that they log.
    virtual void LogEvent(const Text& event) = 0;
    virtual void LogStandardEvent(const Text& event) = 0;

    // Keeps an event for a value that the user entered, until the user applies or discards the value. Then call
    // CommitCachedEvents or DiscardCachedEvents.
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;

    // Sends the cached events of a store. Call this within a transaction, otherwise the events are lost.
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;

    // Removes the events of one parameter from the cache and returns them. The caller must log them after writing the
    // parameter to the device.
    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
