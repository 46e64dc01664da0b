// Lets a DTM post messages to itself, to do work after the current COM call.
#pragma once

#include "framework/base/IDecoupledMessages.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"

#include <memory>

class CMessageDecoupler
{
public:
    // Call Create() and Close() on the DTM's thread. `target` will receive the messages on that thread.
    void Create(IDecoupledMessages& target);
    void Close() { m_receiver = nullptr; } // Discards queued messages.

    // Posts a final message that makes the DTM's thread call AsynchronousReleaseDTM(). Messages posted after it are
    // discarded. `keepAlive` keeps the DTM alive until AsynchronousReleaseDTM() has returned.
    void PostDecoupledCall(const ComPtr<IUnknown>& keepAlive = {});

    // Posts a request to close the user interface with this id. Returns false before Create() and after Close().
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
