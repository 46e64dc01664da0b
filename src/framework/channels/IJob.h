// A request that a child DTM or the frame application sends to a channel of this DTM.
#pragma once

#include <string_view>

class IJob
{
public:
    virtual ~IJob() = default;

    // These two functions usually run on different threads, and the job is created on a third thread.
    virtual void Execute() = 0;
    virtual void SendResponse() = 0;

    // Override this function to send an error response if the job is discarded before Execute().
    // Jobs of a closed connection are discarded without calling Drop().
    virtual void Drop() {}

    // Returns true if the job uses the connection `reference`, or any connection if `reference` is empty.
    virtual bool UsesConnection(std::u16string_view reference) const = 0;
};
