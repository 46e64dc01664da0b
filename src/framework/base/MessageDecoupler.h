// Lets a DTM postpone work until the current call has returned: the DTM posts a message to itself, and later handles it
// on its own thread.
#pragma once

#include "framework/base/IDecoupledMessages.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"

#include <memory>

class CMessageDecoupler
{
public:
    // `target` receives the messages on the thread that calls Create(). Messages that are still queued when the
    // decoupler is closed or destroyed are discarded.
    void Create(IDecoupledMessages& target);
    void Close() { m_receiver = nullptr; } // Must be called on the thread that has called Create().

    // Posts the last message, which calls the target's AsynchronousReleaseDTM() after the target has finished handling
    // other messages. AsynchronousReleaseDTM() may destroy the decoupler. `owner` is kept alive until then, or until
    // the message is discarded.
    void PostDecoupledCall(const ComPtr<IUnknown>& owner = {});

    // Posts a message that calls the target's OnDecoupledMessage(). Returns false if the decoupler is closed.
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
