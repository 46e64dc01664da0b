// Lets a DTM postpone work until the current call has returned, by posting a message to itself.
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

    // Posts the last message, which calls AsynchronousReleaseDTM() and may destroy this object. Holds `keepAlive` until
    // AsynchronousReleaseDTM() has returned.
    void PostDecoupledCall(const ComPtr<IUnknown>& keepAlive = {});

    // Posts a request to close the user interface `invokeId`. Returns false if this object is closed.
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
