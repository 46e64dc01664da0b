#include "framework/channels/JobDisconnectBase.h"

#include "framework/channels/IConnectionList.h"

void CJobDisconnectBase::SendResponse()
{
    const std::shared_ptr<IConnection> connection = Environment().GetConnectionList().TakeConnection(GetReference());
    if (!connection) return;
    CallChild([&] {
        if (const auto child = connection->GetCommunicationEvents())
            child->OnDisconnectResponse(Bstr(GetInvokeId()).Get(), Bstr(GetResponse()).Get());
    });
    connection->EndOptimization();
}
