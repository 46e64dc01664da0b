// Lets a DTM postpone work by posting a message to itself, so that the current COM call can return first.
#pragma once

#include "framework/base/IDecoupledMessages.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"

#include <memory>

class CMessageDecoupler
{
public:
    // Must be called on the DTM's thread, on which `target` will receive the messages.
    void Create(IDecoupledMessages& target);
    void Close() { m_receiver = nullptr; } // Discards queued messages. Must be called on the DTM's thread.

    // Posts a call to AsynchronousReleaseDTM(), and discards all later messages. `keepAlive` is released after that
    // call, which may destroy the DTM and this object.
    void PostDecoupledCall(const ComPtr<IUnknown>& keepAlive = {});

    // Posts a request to close the user interface `invokeId`. Returns false before Create() and after Close().
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
