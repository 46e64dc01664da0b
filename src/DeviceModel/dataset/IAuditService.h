// Sends events to the frame's audit trail. Thread-safe, and logs errors instead of throwing exceptions.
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

    // Both functions return false if the frame rejects the request, or if this service is stopped. AuditTransaction
    // calls them automatically.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // `event` is an XML document created with CAuditTrailEvent. Without an open transaction, the event is lost.
    virtual void LogEvent(const Text& event) = 0;

    // Same as LogEvent, except for the error message that is logged if the event cannot be sent.
    virtual void LogStandardEvent(const Text& event) = 0;

    // Stores the event for an entered value until the user applies the value (CommitCachedEvents) or discards it
    // (DiscardCachedEvents).
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;

    // Sends the cached events of this parameter store to the audit trail. Open an audit transaction first, or the
    // events are lost.
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;

    // Removes and returns the events that CacheEvent stored for the parameter. Log them after writing the parameter to
    // the device.
    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
