// Receives the messages that a DTM posts to itself through CMessageDecoupler. Called on the DTM's thread.
#pragma once

#include "platform/Text.h"

class IDecoupledMessages
{
public:
    // Asks the frame application to close the user interface identified by `invokeId`.
    virtual void OnDecoupledMessage(Text invokeId) = 0;

    // Finishes releasing the DTM. No function of this interface is called afterwards.
    virtual void AsynchronousReleaseDTM() = 0;

protected:
    ~IDecoupledMessages() = default;
};
