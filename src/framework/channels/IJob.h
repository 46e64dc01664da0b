// A request from a child DTM or the frame to one of the DTM's channels. Execute() and SendResponse() usually run on
// different threads.
#pragma once

#include <string_view>

class IJob
{
public:
    virtual ~IJob() = default;

    virtual void Execute() = 0;
    virtual void SendResponse() = 0;

    // Called instead of Execute() if the job is discarded. If the sender is waiting for a response, send one here.
    // Drop() is not called if the job is discarded because its connection was closed.
    virtual void Drop() {}

    // Returns true if the job uses the connection with this communication reference. If `reference` is empty, returns
    // true if the job uses any connection.
    virtual bool UsesConnection(std::u16string_view reference) const = 0;
};
