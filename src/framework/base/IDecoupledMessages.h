// Handles the messages that a DTM posts to itself. The DTM's own thread calls these functions after the current call
// has returned.
#pragma once

#include "platform/Text.h"

class IDecoupledMessages
{
public:
    virtual void OnDecoupledMessage(Text invokeId) = 0; // Asks the frame to close the user interface with this id.
    virtual void AsynchronousReleaseDTM() = 0;          // Completes the release of the DTM. Always the last message.

protected:
    ~IDecoupledMessages() = default;
};
