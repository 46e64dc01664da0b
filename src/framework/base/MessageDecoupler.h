// Lets a DTM finish on its own thread what a call has begun, once that call has returned.
#pragma once

#include "framework/base/IDecoupledMessages.h"
#include "platform/ComPtr.h"
#include "platform/MessageReceiver.h"

#include <memory>

class CMessageDecoupler
{
public:
    // Calls come to the thread that runs this. A decoupler that is dropped before they came never touches its target.
    void Create(IDecoupledMessages& target);
    void Close() { m_receiver = nullptr; } // On the same thread.

    // The last message: the target's AsynchronousReleaseDTM runs when none of its other messages is being handled any
    // more. It may destroy the decoupler. `owner` lives until then, or until the message is dropped.
    void PostDecoupledCall(const ComPtr<IUnknown>& owner = {});

    // Leads to the target's OnDecoupledMessage. False once the decoupler has closed.
    bool PostCloseRequest(Text invokeId);

private:
    IDecoupledMessages* m_target = nullptr;
    std::unique_ptr<MessageReceiver> m_receiver;
};
