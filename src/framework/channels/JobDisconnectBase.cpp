#include "framework/channels/JobDisconnectBase.h"

#include "framework/channels/IConnectionList.h"

void CJobDisconnectBase::SendResponse()
{
    const std::shared_ptr<IConnection> connection =
        GetEnvironment().GetConnectionList().TakeConnection(GetCommunicationReference());
    if (!connection) return;
    CallChildDTM([&] {
        if (const auto child = connection->GetCommunicationEvents())
            child->OnDisconnectResponse(Bstr(GetInvokeId()).Get(), Bstr(GetResponse()).Get());
    });
    connection->EndOptimization();
}
