// The functions of the job handler that are available to its jobs.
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
    virtual void QueueAnswer(std::shared_ptr<IJob> job) = 0; // Lets the job worker send the job's response.
    virtual Text GetLogName() const = 0;

    // Closes a connection and notifies its child DTM. Jobs must call this function if they cannot reach the device.
    virtual void ConnectionClosed(std::u16string_view reference) = 0;

protected:
    ~IJobEnvironment() = default;
};
