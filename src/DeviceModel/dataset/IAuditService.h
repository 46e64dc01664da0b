// Sends events to the frame application's audit trail. Thread-safe, and logs errors instead of throwing exceptions.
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

    // Use AuditTransaction instead of calling StartTransaction() and StopTransaction() directly.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // `event` is the XML document from CAuditTrailEvent::GetXML(). The event is lost if no transaction is open.
    virtual void LogEvent(const Text& event) = 0;
    virtual void LogStandardEvent(const Text& event) = 0;

    // Stores an event about a value that the user has not applied yet.
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;

    // Sends the cached events to the audit trail, or deletes them if no transaction is open.
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;

    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
