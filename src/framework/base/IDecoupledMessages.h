// What a DTM wants to be told later, by its own thread, when the call that asked for it has returned.
#pragma once

#include "platform/Text.h"

class IDecoupledMessages
{
public:
    virtual void OnDecoupledMessage(Text invokeId) = 0; // The user interface of this id is to be closed.
    virtual void AsynchronousReleaseDTM() = 0;          // The last message.

protected:
    ~IDecoupledMessages() = default;
};
