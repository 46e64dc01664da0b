// A request from a child DTM or the frame to one of the DTM's channels. Two threads handle each job: the command worker
// calls Execute(), and then the job worker calls SendResponse().
#pragma once

#include <string_view>

class IJob
{
public:
    virtual ~IJob() = default;

    virtual void Execute() = 0;
    virtual void SendResponse() = 0;

    // Called instead of Execute() if the job is discarded, for example because the DTM is shutting down. Must send a
    // response if the sender of the request would otherwise wait forever.
    virtual void Drop() {}

    // Returns true if the job uses the connection with this communication reference. If `reference` is empty, returns
    // true if the job uses any connection.
    virtual bool UsesConnection(std::u16string_view reference) const = 0;
};
