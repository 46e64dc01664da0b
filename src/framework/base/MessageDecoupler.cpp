#include "framework/base/MessageDecoupler.h"

void CMessageDecoupler::Create(IDecoupledMessages& target)
{
    m_target = &target;
    m_receiver = std::make_unique<MessageReceiver>();
}

void CMessageDecoupler::PostDecoupledCall(const ComPtr<IUnknown>& keepAlive)
{
    if (!m_receiver) return;
    // When the lambdas release `keepAlive`, the DTM may be destroyed, and this object with it.
    m_receiver->Post(
        [this, keepAlive] { m_receiver->Close([target = m_target, keepAlive] { target->AsynchronousReleaseDTM(); }); });
}

bool CMessageDecoupler::PostCloseRequest(Text invokeId)
{
    return m_receiver &&
           m_receiver->Post([target = m_target, id = std::move(invokeId)] { target->OnDecoupledMessage(id); });
}
