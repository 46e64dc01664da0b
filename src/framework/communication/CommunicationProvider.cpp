#include "framework/communication/CommunicationProvider.h"

#include "framework/IDTMStatus.h"
#include "framework/channels/IJobHandlerBase.h"
#include "framework/communication/CommunicationError.h"

bool CCommunicationProvider::IsOnline() const { return IsActive() && Status().GetState() == DTMState::Online; }

void CCommunicationProvider::VerifyCondition(DTMCondition condition) const { Status().VerifyCondition(condition); }

void CCommunicationProvider::OnConnectionChanged(ProviderState state)
{
    IDTMStatus& status = Status();
    switch (state) {
    case ProviderState::Connecting:
        return status.SetState(DTMState::GoingOnline);
    case ProviderState::Connected:
        return status.SetState(DTMState::Online);
    case ProviderState::Disconnecting:
        return status.SetState(DTMState::GoingOffline);
    case ProviderState::Idle:
        return status.SetState(DTMState::CommunicationSet);
    case ProviderState::Aborted:
        return status.SetState(DTMState::CommunicationSet, false,
                               BuildCommunicationErrorXML(FdtCommunicationError::Abort, status.GetTag()));
    }
}

void CCommunicationProvider::OnConnectionAborted()
{
    if (IJobHandlerBase* observer = m_observer) observer->CloseAllConnections(true);
}
