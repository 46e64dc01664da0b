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

    // Sends the job's response from another thread, so that the job does not have to wait for the child DTM or the
    // frame. If that thread has already stopped, sends the response on the calling thread.
    virtual void QueueAnswer(std::shared_ptr<IJob> job) = 0;

    virtual Text GetLogName() const = 0; // Returns the name that identifies the DTM in log entries.

    // Closes the connection and notifies the child DTM. Jobs must call this function when they can no longer reach the
    // device.
    virtual void ConnectionClosed(std::u16string_view reference) = 0;

protected:
    ~IJobEnvironment() = default;
};
