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

    // StartTransaction and StopTransaction return false if the frame rejects the request or the service is stopped. Use
    // AuditTransaction instead of calling them directly.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // Sends an event to the audit trail, as an XML document from CAuditTrailEvent. Start a transaction first;
    // otherwise, the event is lost.
    virtual void LogEvent(const Text& event) = 0;

    // Does the same as LogEvent, but logs a different error message if the event cannot be sent.
    virtual void LogStandardEvent(const Text& event) = 0;

    // Stores an event about a value that the user has entered but not yet applied. Call CommitCachedEvents when the
    // user applies the value, or DiscardCachedEvents when the user discards it.
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;

    // Sends the cached events of this parameter store to the audit trail. Start an audit transaction first; otherwise,
    // the events are lost.
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;

    // Removes and returns the cached events of the parameter. Log them once the parameter has been written to the
    // device.
    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
