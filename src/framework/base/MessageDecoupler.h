// Lets a DTM postpone work until the current call has returned. The work then runs on the DTM's own thread.
#pragma once

#include "framework/base/IDecoupledMessages.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"

#include <memory>

class CMessageDecoupler
{
public:
    // `target` receives the messages on the thread that calls Create. Messages that are still queued when the decoupler
    // is destroyed are discarded.
    void Create(IDecoupledMessages& target);
    void Close() { m_receiver = nullptr; } // Must be called on the same thread.

    // Posts the last message, which calls the target's AsynchronousReleaseDTM as soon as the target is not handling any
    // other message. AsynchronousReleaseDTM may destroy the decoupler. `owner` is kept alive until
    // AsynchronousReleaseDTM has returned or the message has been discarded.
    void PostDecoupledCall(const ComPtr<IUnknown>& owner = {});

    // Posts a message that calls the target's OnDecoupledMessage. Returns false if the decoupler is closed.
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
