// Lets a DTM finish the current COM call first and do the remaining work later, when it receives a message that it has
// posted to itself.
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

    // Posts the last message, which makes the receiver call AsynchronousReleaseDTM(). `keepAlive` is held until that
    // call returns. After that, the DTM and this object may no longer exist.
    void PostDecoupledCall(const ComPtr<IUnknown>& keepAlive = {});

    // Posts a request to close the user interface `invokeId`. Returns false before Create() and after Close().
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
