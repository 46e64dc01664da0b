// Lets a DTM postpone work until the current call has returned. The DTM posts a message to itself, and handles it later
// on its own thread.
#pragma once

#include "framework/base/IDecoupledMessages.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"

#include <memory>

class CMessageDecoupler
{
public:
    // `target` will receive the messages on the thread that calls Create(). Messages that are still queued when this
    // object is closed or destroyed are discarded.
    void Create(IDecoupledMessages& target);
    void Close() { m_receiver = nullptr; } // Must be called on the thread that called Create().

    // Posts the last message. It closes this object, then calls AsynchronousReleaseDTM(), which may destroy this
    // object. `keepAlive` is not released before AsynchronousReleaseDTM() has returned.
    void PostDecoupledCall(const ComPtr<IUnknown>& keepAlive = {});

    // Posts a request to close the user interface `invokeId`. The target receives it in OnDecoupledMessage(). Returns
    // false if this object is closed.
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
