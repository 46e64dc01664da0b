// Tells the frame's audit trail what was done with the device's data. Nothing throws: events that cannot be told are
// logged and lost. Any thread may call it.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IAuditService
{
public:
    virtual ~IAuditService() = default;

    virtual void StartService() = 0;
    virtual void StopService() = 0;
    virtual bool IsServiceStarted() const = 0;

    // Events belong into a transaction. False if the frame has refused.
    virtual bool StartTransaction() = 0;
    virtual bool StopTransaction() = 0;

    // Events are documents of CAuditTrailEvent. With the id of a store they wait until the changes of that store are
    // committed or discarded.
    virtual void LogEvent(const Text& event, std::uint32_t cachedForStore = 0) = 0;
    virtual void LogStandardEvent(const Text& event) = 0;
    virtual void CommitCachedEvents(std::uint32_t store) = 0;
    virtual void DiscardCachedEvents(std::uint32_t store) = 0;
};
