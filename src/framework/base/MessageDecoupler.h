// Lets a DTM postpone work until the current COM call has returned, by posting a message to itself.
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

    // Posts the final message, which calls AsynchronousReleaseDTM(). `keepAlive` keeps the DTM alive until that call
    // returns; the DTM and this object may then be destroyed.
    void PostDecoupledCall(const ComPtr<IUnknown>& keepAlive = {});

    // Posts a request to close the user interface `invokeId`. Returns false if this object is closed.
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
