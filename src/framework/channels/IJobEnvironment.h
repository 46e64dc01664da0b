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
    virtual void QueueAnswer(std::shared_ptr<IJob> job) = 0; // Makes another thread call SendResponse().
    virtual Text GetLogName() const = 0;                     // Returns the name that identifies the DTM in log entries.

    // For jobs that find out that the connected device no longer exists. Closes the connection and notifies its child
    // DTM.
    virtual void ConnectionClosed(std::u16string_view reference) = 0;

protected:
    ~IJobEnvironment() = default;
};
