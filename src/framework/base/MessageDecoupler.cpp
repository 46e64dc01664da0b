#include "framework/base/MessageDecoupler.h"

void CMessageDecoupler::Create(IDecoupledMessages& target)
{
    m_target = &target;
    m_receiver = std::make_unique<MessageReceiver>();
}

void CMessageDecoupler::PostDecoupledCall(const ComPtr<IUnknown>& keepAlive)
{
    if (!m_receiver) return;
    // Do not use `this` after the call to AsynchronousReleaseDTM(): releasing `keepAlive` may destroy this object.
    m_receiver->Post(
        [this, keepAlive] { m_receiver->Close([target = m_target, keepAlive] { target->AsynchronousReleaseDTM(); }); });
}

bool CMessageDecoupler::PostCloseRequest(Text invokeId)
{
    return m_receiver &&
           m_receiver->Post([target = m_target, id = std::move(invokeId)] { target->OnDecoupledMessage(id); });
}
