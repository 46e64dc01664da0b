// Tells the frame's audit trail what was done with the device's data. Nothing throws: events that cannot be told are
// logged and lost. Any thread may call it.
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

    // Events belong into a transaction (see AuditTransaction.h). False if the frame refuses.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // Events are documents of CAuditTrailEvent.
    virtual void LogEvent(const Text& event) = 0;
    virtual void LogStandardEvent(const Text& event) = 0;

    // A value that was entered may still be dropped: its event waits until the changes of its store are committed or
    // discarded, or until somebody takes it along with the request that writes the value to the device.
    virtual void CacheEvent(const Text& event, std::uint32_t store, std::uint32_t parameter) = 0;
    virtual void CommitCachedEvents(std::uint32_t store) = 0; // Within a transaction; else they are lost.
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;
    virtual std::vector<Text> TakeCachedEvents(std::uint32_t store, std::uint32_t parameter) = 0;
};
