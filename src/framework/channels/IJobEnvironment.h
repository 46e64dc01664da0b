// The functions that the job handler provides for its jobs.
#pragma once

#include "platform/Text.h"

#include <memory>

class IConnectionList;
class IDTMStatus;
class IJob;

class IJobEnvironment
{
public:
    virtual IConnectionList& GetConnectionList() = 0;
    virtual const IDTMStatus& GetDTMStatus() const = 0;

    // Lets another thread call job->SendResponse(), so that a slow receiver does not block the job.
    virtual void QueueAnswer(std::shared_ptr<IJob> job) = 0;

    virtual Text GetLogName() const = 0; // Identifies the DTM in log entries.

    // Closes the connection and notifies the child DTM. Jobs must call this function if the device is unreachable.
    virtual void ConnectionClosed(std::u16string_view reference) = 0;

protected:
    ~IJobEnvironment() = default;
};
