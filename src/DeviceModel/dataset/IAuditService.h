// Sends events to the frame's audit trail, for example when a value in the device changes. If an event cannot be sent,
// it is lost and the error is logged. Thread-safe. No function throws.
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

    // Events can be sent only within a transaction. Use AuditTransaction instead of calling these functions directly.
    //
    // Both functions return false if the frame rejects the request, or if this service is stopped (see StartService).
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // Sends an event to the frame. Use CAuditTrailEvent to create the XML document `event`.
    virtual void LogEvent(const Text& event) = 0;

    // Like LogEvent, but logs a different message if an error occurs.
    virtual void LogStandardEvent(const Text& event) = 0;

    // Stores an event for a value that the user has entered but not applied yet. Call CommitCachedEvents when the user
    // applies the value, or DiscardCachedEvents when the user discards it.
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;

    // Sends the cached events of a store. Call this within a transaction, otherwise the events are lost.
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;

    // Removes the cached events of one parameter and returns them, so that the caller can log them after writing the
    // parameter to the device.
    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
