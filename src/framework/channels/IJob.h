// A request to one of the DTM's channels. The command worker thread executes the request, then the job worker thread
// sends the response.
#pragma once

#include <string_view>

class IJob
{
public:
    virtual ~IJob() = default;

    virtual void Execute() = 0;
    virtual void SendResponse() = 0;

    // Called instead of Execute() if the job is discarded. Must send a response if the sender of the request would
    // otherwise wait forever.
    virtual void Drop() {}

    // Returns true if the job uses the connection with this communication reference, or any connection if `reference`
    // is empty.
    virtual bool UsesConnection(std::u16string_view reference) const = 0;
};
