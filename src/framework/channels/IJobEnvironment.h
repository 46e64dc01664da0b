// What a job needs of the handler that made it.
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
    virtual void QueueAnswer(std::shared_ptr<IJob> job) = 0; // SendResponse follows on the job worker.
    virtual Text GetLogName() const = 0;
    virtual void ConnectionClosed(std::u16string_view reference) = 0; // By a job whose device is gone.

protected:
    ~IJobEnvironment() = default;
};
