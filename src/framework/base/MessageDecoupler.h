// Postpones work until the current call has returned: the DTM posts a message to itself, and handles it later on its
// own thread.
#pragma once

#include "framework/base/IDecoupledMessages.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"

#include <memory>

class CMessageDecoupler
{
public:
    // `target` receives the messages on the thread that calls Create(). Any messages that are still queued when the
    // decoupler is closed or destroyed are discarded.
    void Create(IDecoupledMessages& target);
    void Close() { m_receiver = nullptr; } // Must be called on the thread that called Create().

    // Posts the last message, which closes the decoupler and then calls the target's AsynchronousReleaseDTM(). If
    // another message is still being handled, the call is postponed until that is done. AsynchronousReleaseDTM() may
    // destroy the decoupler. The message holds a reference to `keepAlive`.
    void PostDecoupledCall(const ComPtr<IUnknown>& keepAlive = {});

    // Posts a request to close the user interface with this id. The target handles it in OnDecoupledMessage(). Returns
    // false if the decoupler is closed.
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
