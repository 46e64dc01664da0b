// What a child asked for: done on the command worker, then answered on the job worker.
#pragma once

#include <string_view>

class IJob
{
public:
    virtual ~IJob() = default;

    virtual void Execute() = 0;
    virtual void SendResponse() = 0;

    // In place of Execute, if nobody will do it any more. Whoever would wait for ever gets an answer.
    virtual void Drop() {}

    // Whether the job belongs to the connection with this reference. Empty: to any.
    virtual bool UsesConnection(std::u16string_view reference) const = 0;
};
